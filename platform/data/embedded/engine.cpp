#include "platform/data/embedded/engine.h"

#include <sqlite3.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/embedded/engine_values.h"

namespace {

// Returns "PERSON.NUMBER" for "UNIQUE constraint failed: PERSON.NUMBER".
QString TextAfterColon(const QString& message) { return message.section(u": "_s, 1); }

[[noreturn]] void RaiseConstraint(int code, const QString& message) {
    const QString what = TextAfterColon(message);
    switch (code) {
        case SQLITE_CONSTRAINT_PRIMARYKEY:
        case SQLITE_CONSTRAINT_UNIQUE:
        case SQLITE_CONSTRAINT_ROWID:
            RaiseSqlError(SqlDuplicateKey, u"'%1' tablosuna aynı anahtarla ikinci kayıt eklenemez (%2)."_s.arg(
                                               what.section(u'.', 0, 0), what));
        case SQLITE_CONSTRAINT_NOTNULL: RaiseSqlError(SqlMissingValue, u"'%1' boş bırakılamaz."_s.arg(what));
        case SQLITE_CONSTRAINT_CHECK: RaiseSqlError(SqlViolatedReference, u"Değer '%1' kuralına uymuyor."_s.arg(what));
        case SQLITE_CONSTRAINT_FOREIGNKEY:
            RaiseSqlError(SqlViolatedReference, u"Kayıt başka bir tabloyla ilişkili; ilişki bozulamaz."_s);
        default: RaiseSqlError(SqlRaisedByDatabase, message);  // the message of a trigger
    }
}

[[noreturn]] void RaiseFromCallback(const std::exception_ptr& callbackError) {
    try {
        std::rethrow_exception(callbackError);
    } catch (const ESqlError&) {
        throw;
    } catch (const Exception& error) {
        RaiseSqlError(SqlRaisedByDatabase, error.Message());
    }
}

// Finds tables that have more than twice as many rows as the planner's statistics say. Their statistics are then made
// from all rows: a sample of an index that begins with the company wouldn't show how many months there are.
QStringList FindGrownTables(Engine& engine) {
    const bool hasStatistics = engine.Number(u"SELECT count(*) FROM main.sqlite_master WHERE name='sqlite_stat1'"_s);
    const QString known =
        hasStatistics ? u"(SELECT max(CAST(stat AS INTEGER)) FROM main.sqlite_stat1 WHERE tbl=name)"_s : u"0"_s;
    EngineStatement tables(
        engine,
        u"SELECT name, %1 FROM main.sqlite_master WHERE type='table' AND name NOT GLOB 'sqlite_*'"_s.arg(known));
    QStringList grown;
    while (tables.Step()) {
        const QString name = ColumnValue(tables.Handle(), 0).ToText();
        const auto exceeds = [&](QStringView rows) {
            return engine.Number(u"SELECT %1 FROM main.\"%2\""_s.arg(rows, name)) >
                   2 * sqlite3_column_int64(tables.Handle(), 1);
        };
        if (exceeds(u"max(rowid)") && exceeds(u"count(*)")) grown.append(name);  // the first is quicker to check
    }
    return grown;
}

// Switches off SQLite's memory statistics. Nobody reads them, and they would take a lock shared by all threads for each
// block of memory.
[[maybe_unused]] const int configured = sqlite3_config(SQLITE_CONFIG_MEMSTATUS, 0);

}  // namespace

Engine::Engine(const QString& path, const QString& user) : path_(path), user_(user) {
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE;
    if (sqlite3_open_v2(path.toUtf8().constData(), &handle_, flags, nullptr) != SQLITE_OK) {
        const QString message = QString::fromUtf8(sqlite3_errmsg(handle_));
        sqlite3_close(handle_);
        RaiseSqlError(4060, u"Veritabanı açılamadı: %1 (%2)"_s.arg(path, message));
    }
    sqlite3_busy_handler(handle_, WaitForLock, this);
    constexpr int instructions = 100'000;  // takes a few milliseconds
    sqlite3_progress_handler(
        handle_, instructions, [](void*) -> int { return std::chrono::steady_clock::now() > StatementDeadline(); },
        nullptr);
    // By default, SQLite reads an unknown name in double quotes as a text. This makes it an error.
    sqlite3_db_config(handle_, SQLITE_DBCONFIG_DQS_DML, 0, nullptr);
    lastRequestedFile_ = &files_.emplace(u"main"_s, File{WriteNote(path, user)}).first->second;
}

Engine::~Engine() { sqlite3_close_v2(handle_); }

int Engine::WaitForLock(void* data, int attempt) {
    using namespace std::chrono;
    auto& engine = *static_cast<Engine*>(data);
    static thread_local steady_clock::time_point start;
    if (attempt == 0) start = steady_clock::now();
    const int seconds = engine.lockTimeout;
    if (engine.cancelled || (seconds > 0 && steady_clock::now() - start >= std::chrono::seconds(seconds))) return 0;
    std::this_thread::sleep_for(milliseconds(attempt < 10 ? 2 : 20));
    return 1;
}

void Engine::Run(const QString& text) {
    if (sqlite3_exec(handle_, text.toUtf8().constData(), nullptr, nullptr, nullptr) != SQLITE_OK) RaiseError();
}

qint64 Engine::Number(const QString& text) {
    EngineStatement statement(*this, text);
    return statement.Step() ? sqlite3_column_int64(statement.Handle(), 0) : 0;
}

void Engine::Attach(const QString& path, const QString& database) {
    Run(u"ATTACH '%1' AS \"%2\""_s.arg(QString(path).replace(u'\'', u"''"_s), database));
    files_.emplace(database, File{WriteNote(path, user_)});
}

// BEGIN IMMEDIATE would also lock the attached file, which other companies' databases share.
void Engine::LockForWriting(const QString& database) {
    if (IsInTransaction()) return LockFile(database);
    for (auto& [name, file] : files_) file.locked = false;
    Run(u"BEGIN"_s);
    try {
        LockFile(database);
    } catch (...) {
        Run(u"ROLLBACK"_s);
        throw;
    }
}

void Engine::LockFile(const QString& database) {
    File& file = files_.at(database);
    if (file.locked) return;
    // Each file is committed on its own, so a process that dies between the two commits would store half of the
    // transaction.
    if (std::ranges::any_of(files_, [](const auto& other) { return other.second.locked; }))
        RaiseSqlError(SqlWritesToTwoDatabases,
                      u"Bir işlemde hem şirketin hem ortak veritabanının tablolarına yazılamaz."_s);
    lastRequestedFile_ = &file;
    Run(u"PRAGMA \"%1\".incremental_vacuum(1)"_s.arg(database));  // only takes the write lock
    lastRequestedFile_->locked = true;
    lastRequestedFile_->note.WriteUser();
}

bool Engine::IsInTransaction() const { return !sqlite3_get_autocommit(handle_); }

void Engine::UpdateStatistics() {
    const qint64 changes = sqlite3_total_changes64(handle_);
    if (changes < changesForNextUpdate_) return;
    changesForNextUpdate_ = changes * 2;
    sqlite3_busy_handler(handle_, nullptr, nullptr);  // don't wait for a lock
    try {
        for (const QString& table : FindGrownTables(*this)) Run(u"ANALYZE main.\"%1\""_s.arg(table));
    } catch (const ESqlError&) {
        // Another connection is writing. With the old statistics, queries still return the right rows.
    }
    sqlite3_busy_handler(handle_, WaitForLock, this);
}

void Engine::RaiseError() {
    if (callbackError) RaiseFromCallback(std::exchange(callbackError, nullptr));
    const int code = sqlite3_extended_errcode(handle_);
    const QString message = QString::fromUtf8(sqlite3_errmsg(handle_));
    switch (code & 0xFF) {
        case SQLITE_CONSTRAINT: RaiseConstraint(code, message);
        case SQLITE_BUSY:
        case SQLITE_LOCKED: {
            if (cancelled) break;
            const QString writer = lastRequestedFile_->note.Read();
            RaiseSqlError(SqlLockTimeOut,
                          u"Şu anda başka bir kullanıcı kayıt yapıyor: %1. Biraz sonra yeniden deneyiniz."_s.arg(
                              writer.isEmpty() ? u"adı bilinmiyor"_s : writer));
        }
        case SQLITE_INTERRUPT: break;
        case SQLITE_FULL: RaiseSqlError(1105, u"Diskte yer kalmadı; kayıt yapılamadı."_s);
        case SQLITE_CORRUPT:
        case SQLITE_NOTADB: RaiseSqlError(824, u"Veritabanı dosyası bozuk ya da bir veritabanı değil: %1"_s.arg(path_));
        case SQLITE_READONLY: RaiseSqlError(3906, u"Veritabanı dosyası salt okunur: %1"_s.arg(path_));
        default: RaiseSqlError(SqlNotUnderstood, u"Veritabanı ifadeyi çalıştıramadı: %1"_s.arg(message));
    }
    throw ESqlError({{u"Microsoft OLE DB Provider for SQL Server"_s, u"İşlem iptal edildi."_s, u"HY008"_s, 0}});
}

// ---- Statements

EngineStatement::EngineStatement(Engine& engine, const QString& text) : engine_(engine) {
    const QByteArray utf8 = text.toUtf8();
    if (sqlite3_prepare_v3(engine.Handle(), utf8.constData(), int(utf8.size()) + 1, SQLITE_PREPARE_PERSISTENT, &handle_,
                           nullptr) != SQLITE_OK)
        engine.RaiseError();
}

EngineStatement::~EngineStatement() { sqlite3_finalize(handle_); }

bool EngineStatement::Step() {
    const int code = sqlite3_step(handle_);
    if (code == SQLITE_ROW) return true;
    if (code != SQLITE_DONE) engine_.RaiseError();
    return false;
}

void EngineStatement::Reset() {
    sqlite3_reset(handle_);
    sqlite3_clear_bindings(handle_);
}

StatementPool::BorrowedStatement StatementPool::Borrow() {
    if (idle_.empty()) return {shared_from_this(), std::make_unique<EngineStatement>(engine_, text_)};
    std::unique_ptr<EngineStatement> statement = std::move(idle_.back());
    idle_.pop_back();
    return {shared_from_this(), std::move(statement)};
}

StatementPool::BorrowedStatement& StatementPool::BorrowedStatement::operator=(BorrowedStatement&& other) {
    Return();
    pool_ = std::move(other.pool_);
    statement_ = std::move(other.statement_);
    return *this;
}

void StatementPool::BorrowedStatement::Return() {
    if (!statement_) return;
    statement_->Reset();
    pool_->idle_.push_back(std::move(statement_));
    pool_.reset();
}
