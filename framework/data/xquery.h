#pragma once

#include "framework/data/statement_text.h"
#include "framework/data/user_rights.h"
#include "framework/data/xzel_set.h"

class TIntSQLQuery;

enum TLockedCheckResultType { lcrtOk, lcrtExit, lcrtAbort, lcrtRaiseExecption };
enum TCheckLockedOpr { cloAll, cloPost, cloDelete };
struct TLockedCheckResult {
    TLockedCheckResultType ResultType = lcrtOk;
    QString ResultMessage;
    TCheckLockedOpr CheckLockedOpr = cloAll;
};

// The class through which the suite reads and writes its database.
// Open runs a select and reads its rows, or runs any other statement without a result. With TableName and MasterFields
// set, the query builds its own selects and reads the table in packets. Post stores the edited fields by a statement
// for that table and key. After opening, a query without an owner is on its first row; a query that belongs to a form
// does what its After… properties say.
class TXQuery : public TXZelSet {
    Q_OBJECT
    Q_PROPERTY(TStrings* MasterFields READ MasterFields)
    Q_PROPERTY(QString TableName MEMBER TableName)
    Q_PROPERTY(QString SuppTableName MEMBER SuppTableName)
    Q_PROPERTY(int SuppFieldCount MEMBER SuppFieldCount)
    Q_PROPERTY(QString ExtraFields MEMBER ExtraFields)
    Q_PROPERTY(QString LockDateFields MEMBER LockDateFields)
    Q_PROPERTY(bool DefaultDataBase MEMBER DefaultDataBase)
    Q_PROPERTY(bool RightChecking MEMBER RightChecking)
    Q_PROPERTY(bool ReportQuery MEMBER ReportQuery)
    Q_PROPERTY(bool ColumnSchemaSupport MEMBER ColumnSchemaSupport)
    Q_PROPERTY(bool StandAlone MEMBER StandAlone)
    Q_PROPERTY(int PacketSize MEMBER PacketSize)
    Q_PROPERTY(bool UniDirectional READ UniDirectional WRITE SetUniDirectional)
    Q_PROPERTY(bool IsItWorkPlace READ IsItWorkPlace WRITE SetIsItWorkPlace)
    Q_PROPERTY(TRetrieveData OnRetrieveData MEMBER OnRetrieveData)
    Q_PROPERTY(TDataChangedEvent OnDataChanged MEMBER OnDataChanged)
    Q_PROPERTY(TOnActivatedEvent OnActivated MEMBER OnActivated)
    Q_PROPERTY(TOnCheckNULLField OnCheckingNullField MEMBER OnCheckingNullField)
    Q_PROPERTY(TOnFieldExpression OnFieldExpression MEMBER OnFieldExpression)
    Q_PROPERTY(TLockedCheckEvent OnLockedCheck MEMBER OnLockedCheck)
    Q_PROPERTY(TNotifyEvent OnMasterFieldValuesChanged MEMBER OnMasterFieldValuesChanged)

public:
    using TRetrieveData = Event<TFetchOperation, bool /*key search*/>;
    using TDataChangedEvent = Event<const QString& /*key values*/, const QString& /*new values*/, int /*kind*/>;
    using TOnActivatedEvent = Event<>;
    using TNavigateData2 = Event<TFetchOperation>;
    using TOnCheckNULLField = Event<TField*, bool /*for a post*/, bool& /*null*/>;
    using TOnFieldExpression = Event<TField*, Variant&, bool /*from the database*/>;
    using TOnPluginNotifyEvent = Event<TXQuery*, int>;
    using TLockedCheckEvent = Event<TXQuery*, TLockedCheckResult&>;
    using TCustomLogQueryInfo = Event<TXQuery*, QString&>;
    using TOnGridSQLGenereted = Event<TXQuery*, QString&>;

    explicit TXQuery(TComponent* owner);
    static TXQuery* CreateWithDSSupport(TComponent* owner, bool canEdit);
    ~TXQuery() override;
    // Returns a closed query with the same settings, but without an SQL text.
    std::unique_ptr<TXQuery> Clone() const;

    // --- Reading ---

    // Runs a select and returns whether it has rows. The first row is then current.
    bool RecSQL(const QString& SQLText, const QString& LockTableName = {}, const QString& LockWhereStatment = {});
    // Opens the query's SQL text with `Params` as its parameters 0, 1, …
    bool RecParam(const QStringList& Params, const QString& LockTableName = {}, const QString& LockWhereStatment = {});
    // Runs `SQLText`, or the query's own text if it is empty, without reading rows.
    void Execute(const QString& SQLText = {});
    bool OpenForTestConnection();
    // Finds a row by the values of its first key fields. This works only if TableName and MasterFields are set. If
    // there is no such row, none is current, except for a row that is being entered or edited.
    bool FindKey(const std::vector<Variant>& Values);
    int MoveBy(int distance) override;
    void ReadCurrent() { Move(foCurrent); }
    bool IsEmpty() const override;
    int RecordCount() const override;
    int RecNo() const override;
    int GetFieldCount() const { return columnCount_; }  // without ExtraFields
    // Whether the field is stored as null. An empty text and the empty date are.
    bool IsNull(const TField* field) const;
    bool IsAutoInc(const TField* field);  // needs ColumnSchemaSupport
    // The two setters have an effect only while the query browses a table by its key.
    void SetFilter(const QString& filterText);
    void SetOrderFields(const QString& fieldNames, const QString& directions);
    QString GetFilter() const;
    QString GetParams(int index) const;  // both raise EListError for a wrong index
    void SetParams(int index, const QString& value);
    QString GetFindValues(int index) const;  // a value of the key, as last read

    // --- Writing ---

    void Edit() override;
    void Insert() override;
    void Post() override;
    void Cancel() override;
    void Delete() override;
    bool AnyFieldEdited() const;
    void SetFieldFlagValue(int index, bool value) { record_[size_t(index)].edited = value; }
    // While this is enabled, a changed value doesn't count as edited.
    void EnabledInternalEdit() { internalSetting_ = true; }
    void DisableInternalEdit() { internalSetting_ = false; }

    TStrings* MasterFields() const { return masterFields_.get(); }  // key fields; "*NAME" is the supplementary table's
    QString TableName;
    QString OprTableName;   // the table to write to, if not TableName
    QString SuppTableName;  // its columns are read beside those of the main table
    int SuppFieldCount = 0;
    QString SequenceName;
    QString ExtraFields;          // names separated by semicolons
    QString LockDateFields;       // the date field, or fields for day;month;year; the date must be in the user's range
    bool DefaultDataBase = true;  // uses the session's login
    bool RightChecking = true;
    bool ReportQuery = false;
    bool ColumnSchemaSupport = false;
    bool StandAlone;          // made without an owner
    bool ZelTransac = false;  // a caller's transaction is running
    bool GetLastRecordId = false;
    int LastRecordId = -1;
    bool DDLStatement = false;
    bool isDataImporting = false;
    int PacketSize = -1;  // 250 when -1
    bool FromGrid = false;
    bool FromGridCx = false;
    QString CacheQueryName;
    TStrings& DefaultDBValues() const { return *defaultDBValues_; }  // FIELD=value for new rows
    QString DefDBValExceptions;
    QString IUDTableName() const { return OprTableName.isEmpty() ? TableName : OprTableName; }
    bool IsItWorkPlace() const { return isItWorkPlace_; }
    void SetIsItWorkPlace(bool value);
    bool UniDirectional() const { return uniDirectional_; }
    void SetUniDirectional(bool value);
    void MakeQueryUniDirect() { SetUniDirectional(true); }
    QString WhereXValue() const;
    const QString& LastExecutedSQL() const { return lastExecuted_; }

    TRetrieveData OnRetrieveData;
    TDataChangedEvent OnDataChanged;
    TOnActivatedEvent OnActivated;
    TNavigateData2 OnNavigateData2;
    TOnCheckNULLField OnCheckingNullField;
    TOnFieldExpression OnFieldExpression;
    TOnPluginNotifyEvent OnPluginNotify;  // 1004 after a post, 1005 after a delete
    TLockedCheckEvent OnLockedCheck;
    TCustomLogQueryInfo OnDoCustomLogQueryInfo;
    TOnGridSQLGenereted OnGridSQLGenereted;
    TNotifyEvent OnMasterFieldValuesChanged;

    // --- Connection ---

    TADOConnection* DataBase() const { return connection_; }
    // Switch to another login than the session's.
    void SwitchMultiLogin(TZelvarProgram program, TDataBaseType type, const QString& host, const QString& name,
                          const QString& user, const QString& password);
    void SwitchMultiLogin(TZelvarProgram program, TDataBaseType type, const QString& name, const QString& user,
                          const QString& password);
    void SwitchMultiLogin(const QString& SirketIsmi);  // empty: back to the session's login
    // Switch to another login and to another session of the server.
    void SwitchIPS(TZelvarProgram program, TDataBaseType type, const QString& host, const QString& name,
                   const QString& user, const QString& password, const QString& sessionId);
    void SwitchIPS(TZelvarProgram program, TDataBaseType type, const QString& name, const QString& user,
                   const QString& password, const QString& sessionId);
    void SwitchIPS(const QString& SirketIsmi, const QString& sessionId);
    // Returns a new connection, which the caller owns.
    std::unique_ptr<TADOConnection> CreateNewBlobConnection(bool OpenForTest);

    static QString SQLWithNoLock(const QString& statement) { return ::SQLWithNoLock(statement); }

protected:
    void Loaded() override;
    void OnLoginChange() override { LogOff(); }
    QString ParamListText() const override;
    bool Move(TFetchOperation kind, bool load = true) override;
    void DoBeforeOpen() override;
    void DoAfterOpen() override;
    void InternalOpen() override;
    void InternalClose() override;
    Variant GetFieldData(const TField& field) const override;
    void SetFieldData(TField& field, const Variant& value) override;

private:
    enum class OpenReason { Open, Insert, Update, Delete };
    struct WrittenValue {
        QString name;
        TFieldType type = ftUnknown;
        Variant value;
    };
    using WrittenValues = std::vector<WrittenValue>;
    struct KeyValue {
        QString name;
        Variant value;
        bool isNull = true;
        bool descending = false;
    };

    // Defined in xquery.cpp:
    QString SharedDatabaseOfStatement() const;
    void ReadKeyNames();
    void OpenProvider();
    void OpenSupplementaryTable();
    void MakeColumns();
    void SendStatement(const QString& text);
    Variant StoredValue(const TField& field) const;
    void ReadSupplementaryRow();
    void RememberKeyValues();
    void LeaveRow();
    void FindRememberedKey();
    void MoveAfterOpening(TFetchOperation& reportedMove);
    IXQuerySubCompInt* Provider() const;

    // Defined in xquery_write.cpp:
    int MainFieldCount() const { return columnCount_ - (supplement_ ? SuppFieldCount : 0); }
    bool HasEditedField(int from, int to) const;
    void CheckRight(UserOperation operation, int refusalText);
    void CheckDates(bool checksStoredDate);
    TDateTime RecordDate(bool stored) const;
    void RunLockedCheck(TCheckLockedOpr operation, bool& endsQuietly);
    void FillAuditColumns();
    void FillExternalData();
    void FillDefaults();
    WrittenValues WriteTable(const QString& table, int from, int to, bool supplement);
    WrittenValue ValueToWrite(TField& field, const QString& name);
    WrittenValues WriteTables(bool writesMain, bool writesSupplement);
    void RequireCurrentRow();
    void RunStatement(const QString& statement, const WrittenValues& values, bool mayInsert = false);
    void SendCommand(const QString& statement, const WrittenValues& values, bool mayInsert = false);
    [[noreturn]] void RollBackAndRaise(const Exception& error);
    void NotifyDataChanged(TQueryType kind, const std::vector<KeyValue>& key, const WrittenValues& written);
    std::vector<KeyValue> KeyOfNewRow(const WrittenValues& written) const;
    QString AddQueryInfo(const QString& statement) const;
    void LockRows();
    void ClearRecord();
    void ReopenAfter(OpenReason reason);

    // Defined in connection_table.cpp:
    void LogIn();
    void LogOff();
    QString ConnectionPassword() const;

    std::unique_ptr<TStrings> masterFields_;
    std::unique_ptr<TStrings> defaultDBValues_;
    TZelParams params_;

    // The value of a field, if it differs from the provider's row. A new row has all its values here, any other row
    // usually only those that were set.
    struct Cell {
        Variant value;
        bool hasOwnValue = false;
        bool edited = false;
    };
    std::vector<Cell> record_;
    std::vector<KeyValue> key_;  // key of the row that was last read
    bool onRow_ = false;         // whether the fields show the row with that key
    QString supplementKey_;
    int columnCount_ = 0;
    bool readable_ = false;  // the record may be read
    bool internalSetting_ = false;
    bool findingKey_ = false;
    bool executing_ = false;
    bool myTransaction_ = false;
    bool isItWorkPlace_ = false;
    bool uniDirectional_ = true;
    bool canEdit_ = false;
    OpenReason openReason_ = OpenReason::Open;
    QString lastExecuted_;

    std::unique_ptr<TZelvarADOQuery> rows_;
    std::unique_ptr<TIntSQLQuery> table_;
    std::unique_ptr<TZelvarADOQuery> supplement_;
    bool tableMode_ = false;

    TADOConnection* connection_ = nullptr;
    int connectionId_ = -1;
    QString ownDatabase_;  // the query's own database, while it reads a table of the shared one
};
