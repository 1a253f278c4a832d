#pragma once

#include <mutex>

#include "platform/data/client_dataset.h"
#include "platform/data/driver.h"
#include "platform/data/parameters.h"

class TADOQuery;
class TStrings;

enum class TCursorLocation { Server = 2, Client = 3 };

// A database connection that opens on first use. One thread uses it.
class TADOConnection : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString ConnectionString MEMBER ConnectionString)
    Q_PROPERTY(int CommandTimeout MEMBER CommandTimeout)
    Q_PROPERTY(int ConnectionTimeout MEMBER ConnectionTimeout)
    Q_PROPERTY(bool LoginPrompt MEMBER LoginPrompt)
    Q_PROPERTY(bool Connected READ Connected WRITE SetConnected)
    Q_PROPERTY(TNotifyEvent AfterConnect MEMBER AfterConnect)

public:
    explicit TADOConnection(TComponent* owner = nullptr) : TComponent(owner) {}
    ~TADOConnection() override;

    int Attributes = 0;
    int CommandTimeout = 30;  // seconds
    QString ConnectionString;
    int ConnectionTimeout = 15;
    int ConnectOptions = 0;
    TCursorLocation CursorLocation = TCursorLocation::Client;
    QString DefaultDatabase;
    int IsolationLevel = 4096;
    bool KeepConnection = true;
    bool LoginPrompt = false;
    int Mode = 0;
    QString Provider;

    bool Connected() const { return driver_ != nullptr; }
    void SetConnected(bool connected) { connected ? Open() : Close(); }
    // A connection whose AfterConnect raises is closed again: nothing runs on it unprepared.
    void Open();
    // Rolls back what is not committed and closes the queries that still read.
    void Close();

    // Transactions may nest; only the outermost reaches the database. An inner one rolled back takes the outer
    // ones with it: until the outermost ends, everything is refused.
    int BeginTrans();  // its level, from 1
    void CommitTrans();
    void RollbackTrans();
    bool InTransaction() const { return level_ > 0; }

    // Runs a text or batch; its rows are dropped. The number of rows written.
    qint64 Execute(const QString& text, std::span<const Variant> parameters = {}, int timeout = -1);

    // The one call that another thread may make: ends the running statement with an error.
    void Cancel();

    // What went wrong in the last call, until the next.
    const std::vector<SqlError>& Errors() const { return errors_; }
    // For what the components do not offer, a description of the schema say.
    SqlDriver& Driver();

    TNotifyEvent AfterConnect;

private:
    friend class TADOQuery;

    // Does the work on the open driver and keeps the errors that it raises.
    template <class Work>
    auto Run(Work work);
    void FetchAllPendingRows();  // few databases take a statement while another one's rows are on their way
    std::unique_ptr<SqlRows> OpenRows(const QString& text, std::span<const Variant> parameters, int timeout);
    std::unique_ptr<SqlRows> Send(const QString& text, std::span<const Variant> parameters, int timeout);

    std::unique_ptr<SqlDriver> driver_;
    std::mutex driverMutex_;
    std::vector<SqlError> errors_;
    std::vector<TADOQuery*> readers_;  // with rows still to come
    int level_ = 0;
    bool isRolledBack_ = false;
};

// A statement without a result.
class TADOCommand : public TComponent {
    Q_OBJECT

public:
    using TComponent::TComponent;

    TADOConnection* Connection() const { return connection_; }
    void SetConnection(TADOConnection* connection);
    const QString& CommandText() const { return text_; }
    void SetCommandText(const QString& text);
    int CommandTimeout = 30;
    bool ParamCheck = true;  // the text's :NAMES are parameters
    TParameters Parameters;

    qint64 Execute();

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    TADOConnection* connection_ = nullptr;
    QString text_;
};

// The rows of a select, held by the client; changes to them are not stored.
class TADOQuery : public TClientDataSet {
    Q_OBJECT

public:
    explicit TADOQuery(TComponent* owner = nullptr);
    ~TADOQuery() override;

    TADOConnection* Connection() const { return connection_; }
    void SetConnection(TADOConnection* connection);
    TStrings& SQL() const { return *sql_; }
    TParameters Parameters;
    bool ParamCheck = true;
    int CommandTimeout = 30;
    // At the client all rows are read by Open. At the server they come as the reader moves on, CacheSize at once,
    // until the connection is needed for another statement: the others come then.
    TCursorLocation CursorLocation = TCursorLocation::Client;
    int CacheSize = 1;
    int MaxRecords = 0;     // 0 for all
    bool EnableBCD = true;  // otherwise decimals are floats

    qint64 ExecSQL();

protected:
    void Notification(TComponent* component, Operation operation) override;
    void InternalOpen() override;
    void InternalClose() override;
    bool FetchRecord(std::vector<Variant>& record) override;

private:
    friend class TADOConnection;
    void StopReading();

    TADOConnection* connection_ = nullptr;
    std::unique_ptr<TStrings> sql_;
    std::unique_ptr<SqlRows> rows_;
};
