#pragma once

#include "framework/data/query_provider.h"

class QIODevice;
class TStrings;

enum TBlobStreamMode { bmRead, bmWrite, bmReadWrite };

EXCEPTION_CLASS(EZelDataBaseError, EDatabaseError);
EXCEPTION_CLASS(EForeignKeyError, EZelDataBaseError);  // contains the host's description of the related record
EXCEPTION_CLASS(EDuplicateKeyError, EZelDataBaseError);
EXCEPTION_CLASS(EANSDBError, EZelDataBaseError);  // raised by a trigger or by row-level security

// Options of a query, stored as comment lines in its SQL text.
enum TXQOption { xqoNone, xqoExternalDeleteSupport, xqoNoDovizConvert, xqoSelectedFields };

struct TXLastErr {
    QString ErrMes;
    QString ErrSQL;
};

// The base of TXQuery, which doesn't read rows itself: login, SQL text, moves between rows, and database errors with
// the suite's texts.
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
    // What a form's query does after it has opened, inserted, updated or deleted: it moves to a row, begins a new one
    // or stays.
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
    QString DBHostName() const;  // the session's, unless the query has its own
    void SetDBHostName(const QString& value) { SetLogin(login_.host, value); }
    QString IPSSessionId() const;
    void SetIPSSessionId(const QString& value) { SetLogin(login_.sessionId, value); }

    // --- Opening ---
    TStrings* SQL() const { return sql_.get(); }
    using TDataSet::Open;
    // Opens the set and locks rows of `LockTableName` until the caller's transaction ends.
    void Open(const QString& LockTableName, const QString& LockWhereStatment);
    bool OpenWithLock() const { return !lock_.table.isEmpty(); }
    void SetActive(bool active) override;
    // The data source whose records this set follows. A source of this set itself is ignored.
    TDataSource* DataSource() const;
    void SetDataSource(TDataSource* source);
    void ReFresh();  // reads the rows again and keeps the fields
    bool GetOptions(TXQOption option) const;
    void SetOptions(TXQOption option, bool value);
    bool Log() const { return log_; }
    void SetLog(bool value);
    void DirectLog(bool value);  // switches the log on only if the session keeps logs

    // --- Moving between rows ---
    void First() override { Move(foFirst); }
    void Last() override { Move(foLast); }
    void Next() override { Next(false); }
    void Next(bool CheckEOF);  // with `CheckEOF`, stays on the last row
    void Prior() override { Prior(false); }
    void Prior(bool CheckBOF);
    bool Bof() const override { return bof_; }
    bool Eof() const override { return eof_; }
    bool Found() const { return found_; }

    bool DeleteWarning;  // asks before a delete
    TXLastErr LastErr;

    // Whether the field is one of the extra fields that a form adds to the database's columns.
    bool IsExtraField(QStringView fieldName) const;

    // Returns a stream over the value of a blob field in the current record. It may be used while the field exists.
    std::unique_ptr<QIODevice> CreateBlobStream(TField* Field, TBlobStreamMode Mode);

    // Raises a database error with the suite's text. If `connection` is given, the host describes the record behind a
    // foreign key error.
    [[noreturn]] void RaiseDBError(const QString& Mes, TADOConnection* connection = nullptr, const QString& SQL = {});

protected:
    virtual void OnLoginChange() = 0;
    virtual QString ParamListText() const { return {}; }  // for the trace
    virtual bool Move(TFetchOperation kind, bool load = true) = 0;
    void DoBeforeOpen() override;
    void ConfirmDelete() const;  // aborts when the user says no
    void AfterMove();            // called after a move to another row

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
    Lock lock_;  // requested by the last opening
    bool bof_ = false;
    bool eof_ = false;
    bool found_ = false;
    bool log_;
    bool refreshing_ = false;  // while ReFresh closes and reopens the set; the fields stay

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
