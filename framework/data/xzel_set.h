#pragma once

#include "framework/data/query_provider.h"

class QIODevice;
class TStrings;

enum TBlobStreamMode { bmRead, bmWrite, bmReadWrite };

EXCEPTION_CLASS(EZelDataBaseError, EDatabaseError);
EXCEPTION_CLASS(EForeignKeyError, EZelDataBaseError);  // with the host's description of the other record
EXCEPTION_CLASS(EDuplicateKeyError, EZelDataBaseError);
EXCEPTION_CLASS(EANSDBError, EZelDataBaseError);  // refused inside the database, with its own text

// Options stand in the SQL text as comment lines.
enum TXQOption { xqoNone, xqoExternalDeleteSupport, xqoNoDovizConvert, xqoSelectedFields };

struct TXLastErr {
    QString ErrMes;
    QString ErrSQL;
};

// The framework's data set before it knows how to fetch: its login, its SQL text, moves through one step, and
// database errors in the words of the suite.
class TXZelSet : public TDataSet {
    Q_OBJECT
    Q_PROPERTY(QString DataBaseName READ DataBaseName WRITE SetDataBaseName)
    Q_PROPERTY(QString UserName READ UserName WRITE SetUserName)
    Q_MOC_INCLUDE("platform/data/data_source.h")
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(bool OpenWithLock READ OpenWithLock)
    Q_PROPERTY(bool DeleteWarning MEMBER DeleteWarning)
    Q_PROPERTY(bool Log READ Log WRITE SetLog)
    Q_PROPERTY(TStrings* SQL READ SQL)
    Q_PROPERTY(TAfterOpenOpr AfterOpenOpr MEMBER AfterOpenOpr)
    Q_PROPERTY(TAfterInsertOpr AfterInsertOpr MEMBER AfterInsertOpr)
    Q_PROPERTY(TAfterUpdateOpr AfterUpdateOpr MEMBER AfterUpdateOpr)
    Q_PROPERTY(TAfterDeleteOpr AfterDeleteOpr MEMBER AfterDeleteOpr)

public:
    // What a query owned by a form does after each step: moves to a row, or to a new one.
    enum TAfterOpenOpr { aoInsert, aoFirst, aoLast };
    enum TAfterInsertOpr { aiInsert, aiFirst, aiLast, aiNone };
    enum TAfterUpdateOpr { auNext, auFirst, auNone, auLast, auPrior, auInsert };
    enum TAfterDeleteOpr { adInsert, adLast, adFirst, adNone, adNext, adPrior };
    Q_ENUM(TAfterOpenOpr)
    Q_ENUM(TAfterInsertOpr)
    Q_ENUM(TAfterUpdateOpr)
    Q_ENUM(TAfterDeleteOpr)
    TAfterOpenOpr AfterOpenOpr = aoInsert;
    TAfterInsertOpr AfterInsertOpr = aiInsert;
    TAfterUpdateOpr AfterUpdateOpr = auNext;
    TAfterDeleteOpr AfterDeleteOpr = adInsert;

    explicit TXZelSet(TComponent* owner);
    ~TXZelSet() override;

    // --- Login; a change closes the set and takes effect at the next opening ---
    const QString& DataBaseName() const { return login_.name; }
    void SetDataBaseName(const QString& value) { SetLogin(login_.name, value); }
    const QString& UserName() const { return login_.user; }
    void SetUserName(const QString& value) { SetLogin(login_.user, value); }
    const QString& PassWord() const { return login_.password; }
    void SetPassWord(const QString& value) { SetLogin(login_.password, value); }
    TDataBaseType DataBaseType() const { return login_.type; }
    void SetDataBaseType(TDataBaseType value) { SetLogin(login_.type, value); }
    TZelvarProgram ZelvarProgram() const { return login_.program; }
    void SetZelvarProgram(TZelvarProgram value) { SetLogin(login_.program, value); }
    QString DBHostName() const;  // the session's when it has none
    void SetDBHostName(const QString& value) { SetLogin(login_.host, value); }
    QString IPSSessionId() const;
    void SetIPSSessionId(const QString& value) { SetLogin(login_.sessionId, value); }

    // --- Opening ---
    TStrings* SQL() const { return sql_.get(); }
    using TDataSet::Open;
    // Holds a lock on the table's rows while the caller's transaction lasts.
    void Open(const QString& LockTableName, const QString& LockWhereStatment);
    bool OpenWithLock() const { return !lock_.table.isEmpty(); }
    void SetActive(bool active) override;
    // The master of this set. A source of the set itself is not taken.
    TDataSource* DataSource() const;
    void SetDataSource(TDataSource* source);
    void ReFresh();  // reads again and keeps the fields
    bool GetOptions(TXQOption option) const;
    void SetOptions(TXQOption option, bool value);
    bool Log() const { return log_; }
    void SetLog(bool value);
    void DirectLog(bool value);  // only while the session keeps logs

    // --- Moves ---
    void First() override { Move(foFirst); }
    void Last() override { Move(foLast); }
    void Next() override { Next(false); }
    void Next(bool CheckEOF);  // stays on the last row when set
    void Prior() override { Prior(false); }
    void Prior(bool CheckBOF);
    bool Bof() const override { return bof_; }
    bool Eof() const override { return eof_; }
    bool Found() const { return found_; }

    bool DeleteWarning;  // asks before a delete
    TXLastErr LastErr;

    // Columns that a form wants beside those of the database.
    bool IsExtraField(QStringView fieldName) const;

    // The value of a blob field in the current record. It may be used while the field exists.
    std::unique_ptr<QIODevice> CreateBlobStream(TField* Field, TBlobStreamMode Mode);

    // Raises the error as the suite tells it. With the connection, a foreign key is described by the host.
    [[noreturn]] void RaiseDBError(const QString& Mes, TADOConnection* connection = nullptr, const QString& SQL = {});

protected:
    virtual void OnLoginChange() = 0;                     // the login changed
    virtual QString ParamListText() const { return {}; }  // for the trace
    virtual bool Move(TFetchOperation kind, bool load = true) = 0;
    void DoBeforeOpen() override;
    void ConfirmDelete() const;  // aborts when the user says no
    void AfterMove();            // browsing another row

    struct Login {
        QString name;
        QString user;
        QString password;
        QString host;
        QString sessionId;
        TDataBaseType type = dtMsSQL;
        TZelvarProgram program = npProf;
    };
    Login login_;
    struct Lock {
        QString table;
        QString where;
    };
    Lock lock_;  // of the last opening
    bool bof_ = false;
    bool eof_ = false;
    bool found_ = false;
    bool log_;
    bool refreshing_ = false;  // closed and opened again: fields stay

private:
    void OpenWith(Lock lock);

    template <class T, class V>
    void SetLogin(T& part, const V& value) {
        if (part == value) return;
        Close();
        part = value;
        OnLoginChange();
    }

    std::unique_ptr<TStrings> sql_;
    std::unique_ptr<class TDataLink> masterLink_;
};

using enum TXZelSet::TAfterOpenOpr;
using enum TXZelSet::TAfterInsertOpr;
using enum TXZelSet::TAfterUpdateOpr;
using enum TXZelSet::TAfterDeleteOpr;
