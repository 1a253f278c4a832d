#pragma once

#include <atomic>
#include <exception>
#include <map>

#include "platform/data/dialect/sql_dates.h"
#include "platform/data/embedded/write_note.h"

struct sqlite3;
struct sqlite3_stmt;

// An open SQLite connection, with the data that its callbacks need.
class Engine {
public:
    // Opens an existing file.
    Engine(const QString& path, const QString& user);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    sqlite3* Handle() const { return handle_; }
    const QString& Path() const { return path_; }

    void Run(const QString& text);       // runs statements that need no values and return no rows
    qint64 Number(const QString& text);  // the first column of the first row

    // Attaches another file, whose tables statements then find under the name `database`.
    void Attach(const QString& path, const QString& database);

    // Takes the write lock of one file, and begins a transaction when there is none. Waits while somebody else has the
    // lock. After the time-out, the error names that user. A transaction can only write to one file.
    void LockForWriting(const QString& database);
    bool IsInTransaction() const;

    // SQLite plans its queries by the number of rows in each table. This updates these numbers when much has been
    // written since the last time.
    void UpdateStatistics();

    // Raises the error that SQLite, or a callback that it called, has reported for the last call.
    [[noreturn]] void RaiseError();

    std::atomic<int> lockTimeout = 30;  // seconds that a statement waits for a lock; 0 means no limit
    std::atomic<bool> cancelled = false;

    // Used by the callbacks
    SqlDateOrder dateOrder = SqlDateOrder::MonthFirst;
    std::exception_ptr callbackError;  // exception of a callback, raised again after the statement

private:
    static int WaitForLock(void* engine, int attempt);

    struct File {
        WriteNote note;
        bool locked = false;
    };
    void LockFile(const QString& database);

    sqlite3* handle_ = nullptr;
    QString path_;
    QString user_;
    std::map<QString, File> files_;      // the key is the name of the database; "main" is the connection's own
    File* lastRequestedFile_ = nullptr;  // the file whose lock was requested last
    qint64 changesForNextUpdate_ = 2000;
};

// A prepared statement.
class EngineStatement {
public:
    EngineStatement(Engine& engine, const QString& text);
    ~EngineStatement();
    EngineStatement(const EngineStatement&) = delete;
    EngineStatement& operator=(const EngineStatement&) = delete;

    sqlite3_stmt* Handle() const { return handle_; }
    bool Step();  // whether there is a row
    void Reset();

private:
    Engine& engine_;
    sqlite3_stmt* handle_ = nullptr;
};

// The prepared statements for one text. Usually there is only one; more are needed while the rows of the first are
// still being read.
class StatementPool : public std::enable_shared_from_this<StatementPool> {
public:
    StatementPool(Engine& engine, QString text) : engine_(engine), text_(std::move(text)) {}

    class BorrowedStatement {
    public:
        BorrowedStatement() = default;
        BorrowedStatement(std::shared_ptr<StatementPool> pool, std::unique_ptr<EngineStatement> statement)
            : pool_(std::move(pool)), statement_(std::move(statement)) {}
        BorrowedStatement(BorrowedStatement&&) = default;
        BorrowedStatement& operator=(BorrowedStatement&& other);
        ~BorrowedStatement() { Return(); }

        explicit operator bool() const { return bool(statement_); }
        EngineStatement* operator->() const { return statement_.get(); }
        sqlite3_stmt* Handle() const { return statement_->Handle(); }
        void Return();

    private:
        std::shared_ptr<StatementPool> pool_;
        std::unique_ptr<EngineStatement> statement_;
    };
    BorrowedStatement Borrow();

private:
    Engine& engine_;
    QString text_;
    std::vector<std::unique_ptr<EngineStatement>> idle_;
};
