#pragma once

#include "platform/components/component.h"
#include "platform/data/client_dataset.h"
#include "platform/data/driver.h"

class TStrings;

// A database connection that opens on first use.
class TADOConnection : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString ConnectionString MEMBER ConnectionString)
    Q_PROPERTY(int CommandTimeout MEMBER CommandTimeout)
    Q_PROPERTY(int ConnectionTimeout MEMBER ConnectionTimeout)
    Q_PROPERTY(bool LoginPrompt MEMBER LoginPrompt)
    Q_PROPERTY(bool Connected READ Connected WRITE SetConnected)

public:
    explicit TADOConnection(TComponent* owner = nullptr);
    ~TADOConnection() override;

    int Attributes = 0;
    int CommandTimeout = 30;
    QString ConnectionString;
    int ConnectionTimeout = 15;
    int ConnectOptions = 0;
    int CursorLocation = 3;
    QString DefaultDatabase;
    int IsolationLevel = 4096;
    bool KeepConnection = true;
    bool LoginPrompt = false;
    int Mode = 0;
    QString Provider;

    bool Connected() const { return driver_ != nullptr; }
    void SetConnected(bool connected) { connected ? Open() : Close(); }
    void Open();
    void Close();

    // Nested transactions are counted; only the outermost reaches the database.
    int BeginTrans();
    void CommitTrans();
    void RollbackTrans();
    bool InTransaction() const { return level_ > 0; }

    // Without a result.
    qint64 Execute(const QString& text);

    // What went wrong in the last call, until the next.
    const std::vector<SqlError>& Errors() const { return errors_; }
    SqlDriver& Driver();  // opens when closed

    TNotifyEvent BeforeConnect, AfterConnect, BeforeDisconnect, AfterDisconnect;

private:
    friend class TADOCommand;
    friend class TADOQuery;

    std::unique_ptr<SqlDriver> driver_;
    std::vector<SqlError> errors_;
    int level_ = 0;
};

enum class ParameterDirection { Unknown, Input, Output, InputOutput, ReturnValue };

struct TParameter {
    QString Name;
    TFieldType DataType = ftUnknown;
    ParameterDirection Direction = ParameterDirection::Input;
    int Size = 0;
    Variant Value;
};

// Parameters stand as :NAME in a text and are found there, unless ParamCheck is off. Names ignore case;
// the same name may stand several times.
class TParameters {
public:
    int Count() const { return int(items_.size()); }
    TParameter& operator[](int index) { return items_[size_t(index)]; }
    const TParameter& operator[](int index) const { return items_[size_t(index)]; }
    TParameter& ParamByName(QStringView name);  // raises EDatabaseError
    TParameter* FindParam(QStringView name);
    TParameter& CreateParameter(const QString& name, TFieldType type, ParameterDirection direction, int size,
                                const Variant& value);
    void Clear() { items_.clear(); }
    // Takes the names of a text; values of names that stay are kept.
    void ParseSQL(const QString& text);

private:
    std::vector<TParameter> items_;
};

class TADOCommand : public TComponent {
    Q_OBJECT

public:
    using TComponent::TComponent;

    TADOConnection* Connection = nullptr;
    QString CommandText;
    int CommandTimeout = 30;
    bool ParamCheck = true;
    TParameters Parameters;

    // Runs the text; its rows are dropped.
    qint64 Execute();
    // Runs it and gives its rows; null when it has none.
    std::unique_ptr<SqlRows> OpenRows();
};

// Rows of a select held by the client, or read forwards only.
class TADOQuery : public TClientDataSet {
    Q_OBJECT

public:
    explicit TADOQuery(TComponent* owner = nullptr);
    ~TADOQuery() override;

    TADOConnection* Connection = nullptr;
    TStrings& SQL() { return *sql_; }
    TParameters Parameters;
    bool ParamCheck = true;
    int CommandTimeout = 30;
    bool ForwardOnly = false;  // no row is kept once it is passed
    int MaxRecords = 0;        // 0 for all

    qint64 ExecSQL();

protected:
    void InternalOpen() override;
    void InternalClose() override;

private:
    std::unique_ptr<TStrings> sql_;
};
