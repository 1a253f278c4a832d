#pragma once

#include <mutex>

#include "platform/data/client_dataset.h"
#include "platform/data/driver.h"
#include "platform/data/parameters.h"

class TADOQuery;
class TStrings;

enum class TCursorLocation { Server = 2, Client = 3 };

// A database connection that opens on first use. Only one thread may use it, apart from Cancel.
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
    // If AfterConnect raises an exception, the connection is closed again, so nothing runs on a connection that isn't
    // fully prepared.
    void Open();
    // Rolls back an open transaction, and closes the queries that are still reading rows.
    void Close();

    // Transactions may be nested, but only the outermost one reaches the database. Rolling back an inner transaction
    // also rolls back the outer ones: every statement raises an error until the outermost has ended.
    int BeginTrans();  // returns its level, starting with 1
    void CommitTrans();
    void RollbackTrans();
    bool InTransaction() const { return level_ > 0; }

    // Runs a statement or a batch, and returns the number of rows written. Selected rows are ignored.
    qint64 Execute(const QString& text, std::span<const Variant> parameters = {}, int timeout = -1);

    // Ends the running statement with an error. This is the only function that other threads may call.
    void Cancel();

    // The errors of the last call. The next call clears them.
    const std::vector<SqlError>& Errors() const { return errors_; }
    // The driver, for what these classes don't offer, such as a description of the tables. Connects first where
    // necessary.
    SqlDriver& Driver();

    TNotifyEvent AfterConnect;

private:
    friend class TADOQuery;

    // Calls `work` with the open driver, and keeps the errors that it raises.
    template <class Work>
    auto Run(Work work);
    void FetchAllPendingRows();  // few databases can run a statement while rows of another are pending
    std::unique_ptr<SqlRows> OpenRows(const QString& text, std::span<const Variant> parameters, int timeout);
    std::unique_ptr<SqlRows> Send(const QString& text, std::span<const Variant> parameters, int timeout);

    std::unique_ptr<SqlDriver> driver_;
    std::mutex driverMutex_;
    std::vector<SqlError> errors_;
    std::vector<TADOQuery*> readers_;  // queries that haven't fetched all their rows yet
    int level_ = 0;
    bool isRolledBack_ = false;
};

// A statement that returns no rows.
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

// The rows of a select, held in memory. Changes to them are not stored in the database.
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
    // With a client cursor, Open reads all rows. With a server cursor, they are read in packets of CacheSize rows while
    // the caller moves on. All remaining rows are read as soon as the connection is needed for another statement.
    TCursorLocation CursorLocation = TCursorLocation::Client;
    int CacheSize = 1;
    int MaxRecords = 0;     // 0 means no limit
    bool EnableBCD = true;  // if false, decimal columns are read as floats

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
