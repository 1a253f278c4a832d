#pragma once

#include <atomic>
#include <exception>
#include <map>

#include "platform/data/dialect/sql_dates.h"
#include "platform/data/embedded/write_note.h"

struct sqlite3;
struct sqlite3_stmt;

// An open connection of the SQLite library, and what its callbacks must reach.
class Engine {
public:
    // Opens a file that exists.
    Engine(const QString& path, const QString& user);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    sqlite3* Handle() const { return handle_; }
    const QString& Path() const { return path_; }

    void Run(const QString& text);       // statements without values and rows
    qint64 Number(const QString& text);  // the first column of the first row

    // Makes tables of another file known under a word.
    void Attach(const QString& path, const QString& database);

    // Takes the write lock of one file, beginning a transaction when there is none. Waits while another has it, then
    // says who that is. A transaction writes to one file only.
    void LockForWriting(const QString& database);
    bool IsInTransaction() const;

    // The library plans by how many rows its tables have. Looks again when much was written since the last time.
    void UpdateStatistics();

    // Raises what the library, or a callback within it, reports for the last call.
    [[noreturn]] void RaiseError();

    std::atomic<int> lockTimeout = 30;  // seconds that a statement waits for a lock; 0 for ever
    std::atomic<bool> cancelled = false;

    // For callbacks
    SqlDateOrder dateOrder = SqlDateOrder::MonthFirst;
    std::exception_ptr callbackError;  // by a callback; goes on when the statement has ended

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
    std::map<QString, File> files_;      // by the word for the database; "main" is the connection's own
    File* lastRequestedFile_ = nullptr;  // whose lock was asked for last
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

// The prepared statements of one text: usually one, more while a result is still being read.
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
