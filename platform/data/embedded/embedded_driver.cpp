#include <sqlite3.h>

#include <QFileInfo>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_translator.h"
#include "platform/data/embedded/database_file.h"
#include "platform/data/embedded/definition_functions.h"
#include "platform/data/embedded/embedded_catalogue.h"
#include "platform/data/embedded/embedded_rows.h"
#include "platform/data/embedded/value_binder.h"
#include "platform/data/western_letters.h"

namespace {

// Runs statements for SQL Server on an SQLite file.
class EmbeddedDriver : public SqlDriver {
public:
    explicit EmbeddedDriver(const ConnectionSettings& settings);
    ~EmbeddedDriver() override;

    std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters) override;
    qint64 RowsAffected() const override { return rowsAffected_; }

    void Begin() override;
    void Commit() override;
    void RollBack() override;
    bool InTransaction() const override { return transaction_ != Transaction::None; }

    void SetCommandTimeout(int seconds) override { engine_->lockTimeout = seconds; }
    void Cancel() override;

private:
    // In SQL Server, a transaction still sees what others commit until it writes or locks something itself. So the
    // engine's transaction begins only then. Lost means that the engine has rolled it back by itself; the caller must
    // get an error, because he believes that it is still open.
    enum class Transaction { None, Reading, Writing, Lost };

    struct Run {
        SqlBatch& batch;
        const ValueBinder& binder;
        std::unique_ptr<SqlRows> rows;
    };

    void RunSteps(std::vector<SqlStep>& steps, Run& run);
    void RunStep(SqlStep& step, Run& run);
    void RunSelect(SqlStep& step, Run& run);
    void RunCall(SqlStep& step, Run& run);
    void RunWrite(SqlStep& step, Run& run);
    StatementPool::BorrowedStatement Prepare(SqlStep& step, const Run& run);
    void StartWriting(const QString& database);
    void FetchAllPendingRows();
    void EndBatch(bool succeeded);
    void EndTransaction(const QString& word);  // COMMIT or ROLLBACK

    const DatabaseDefinition& definition_;
    std::unique_ptr<Engine> engine_;
    std::unique_ptr<ConnectionReader> reader_;
    std::unique_ptr<EmbeddedCatalogue> catalogue_;
    std::unique_ptr<SqlTranslator> translator_;
    EmbeddedRows::Registry readers_;
    Transaction transaction_ = Transaction::None;
    int batchDepth_ = 0;  // number of nested batches, since a procedure runs statements of its own
    qint64 rowsAffected_ = 0;
};

const DatabaseDefinition& DefinitionOf(const ConnectionSettings& settings) {
    const QString name = settings.Value(u"Definition");
    const DatabaseDefinition* definition = FindDatabaseDefinition(name);
    if (!definition) RaiseSqlError(911, u"Veritabanı tanımı bulunamadı: '%1'"_s.arg(name));
    return *definition;
}

EmbeddedDriver::EmbeddedDriver(const ConnectionSettings& settings) : definition_(DefinitionOf(settings)) {
    const QString path = settings.Value(u"Data Source");
    const QString user = settings.Value(u"User ID");
    if (path.isEmpty()) RaiseSqlError(4060, u"Veritabanı dosyasının yolu verilmemiş."_s);
    engine_ = OpenDatabaseFile(path, definition_, user);
    if (!definition_.attachedAs.isEmpty()) {
        QString attached = settings.Value(u"Attached Source");
        if (attached.isEmpty()) attached = QFileInfo(path).path() + u'/' + definition_.attachedAs + u".db"_s;
        AttachDatabaseFile(*engine_, definition_, attached, user);
    }
    engine_->Run(
        u"CREATE TEMP VIEW \"sys.tables\" AS SELECT name COLLATE TRSQL AS NAME FROM main.sqlite_master "
        "WHERE type='table'"_s);
    reader_ = std::make_unique<ConnectionReader>(*engine_);
    RegisterDefinitionFunctions(*engine_, definition_, *reader_);
    catalogue_ = std::make_unique<EmbeddedCatalogue>(*engine_, definition_);
    translator_ = std::make_unique<SqlTranslator>(*catalogue_);
}

EmbeddedDriver::~EmbeddedDriver() { FetchAllPendingRows(); }

// ---- Batches

std::unique_ptr<SqlRows> EmbeddedDriver::Execute(const QString& text, std::span<const Variant> parameters) {
    const QString turkish = WithTurkishLetters(text);
    SqlShape shape;
    shape.Scan(turkish);
    const std::shared_ptr<SqlBatch> batch = translator_->Find(turkish, shape);
    const ValueBinder binder(turkish, shape.literals, parameters, engine_->dateOrder);
    Run run{*batch, binder, nullptr};
    if (batchDepth_++ == 0) engine_->cancelled = false;
    try {
        RunSteps(batch->steps, run);
    } catch (...) {
        --batchDepth_;
        EndBatch(false);
        throw;
    }
    --batchDepth_;
    EndBatch(true);
    return std::move(run.rows);
}

void EmbeddedDriver::RunSteps(std::vector<SqlStep>& steps, Run& run) {
    for (SqlStep& step : steps) RunStep(step, run);
}

void EmbeddedDriver::RunStep(SqlStep& step, Run& run) {
    if (!step.translated) translator_->Translate(step, run.batch);
    switch (step.kind) {
        case SqlStatementKind::Select: return RunSelect(step, run);
        case SqlStatementKind::Call: return RunCall(step, run);
        case SqlStatementKind::If: {
            StatementPool::BorrowedStatement test = Prepare(step, run);
            const bool isTrue = test->Step() && sqlite3_column_int(test.Handle(), 0) != 0;
            test.Return();
            return RunSteps(isTrue ? step.then : step.otherwise, run);
        }
        default: return RunWrite(step, run);
    }
}

StatementPool::BorrowedStatement EmbeddedDriver::Prepare(SqlStep& step, const Run& run) {
    if (!step.prepared) step.prepared = std::make_shared<StatementPool>(*engine_, step.text.text);
    StatementPool::BorrowedStatement statement = std::static_pointer_cast<StatementPool>(step.prepared)->Borrow();
    run.binder.Bind(statement.Handle(), step.text.bindings);
    return statement;
}

void EmbeddedDriver::RunSelect(SqlStep& step, Run& run) {
    if (run.rows) return;  // only the first result of a batch is returned
    if (!step.text.writesTo.isEmpty() && InTransaction()) StartWriting(step.text.writesTo);  // a select with UPDLOCK
    run.rows = std::make_unique<EmbeddedRows>(readers_, Prepare(step, run), step.columns);
}

void EmbeddedDriver::RunCall(SqlStep& step, Run& run) {
    std::vector<Variant> arguments;
    arguments.reserve(step.statement->arguments.size());
    for (const SqlNodePtr& argument : step.statement->arguments) arguments.push_back(run.binder.ValueOf(*argument));
    const QString& name = step.statement->procedure;
    if (SameName(name, u"sp_set_session_context")) return;  // only SQL Server uses it, to hide rows
    if (name == u"SET DATEFORMAT") {
        const QString order = LowerAscii(arguments.at(0).ToText());
        engine_->dateOrder = order.startsWith(u'd') ? SqlDateOrder::DayFirst : SqlDateOrder::MonthFirst;
        return;
    }
    const SqlProcedure* procedure = catalogue_->FindProcedure(name);
    if (!procedure) RaiseSqlError(SqlUnknownProcedure, u"'%1' saklı yordamı bulunamadı."_s.arg(name));
    if (procedure->argumentCount >= 0 && int(arguments.size()) != procedure->argumentCount)
        RaiseSqlError(int(arguments.size()) < procedure->argumentCount ? 201 : 8144,
                      u"'%1' saklı yordamına %2 değer verilmeli; %3 verildi."_s.arg(name)
                          .arg(procedure->argumentCount)
                          .arg(arguments.size()));
    std::unique_ptr<SqlRows> rows = procedure->body(arguments, *this, *reader_);
    if (!run.rows) run.rows = std::move(rows);
}

void EmbeddedDriver::RunWrite(SqlStep& step, Run& run) {
    StartWriting(step.text.writesTo);
    const StatementPool::BorrowedStatement statement = Prepare(step, run);
    statement->Step();
    rowsAffected_ = sqlite3_changes64(engine_->Handle());
    if (step.kind == SqlStatementKind::CreateTable) catalogue_->ForgetTables();
}

// ---- Transactions

void EmbeddedDriver::FetchAllPendingRows() {
    while (!readers_.empty()) readers_.back()->FetchAll();
}

void EmbeddedDriver::StartWriting(const QString& database) {
    if (transaction_ == Transaction::Lost)
        RaiseSqlError(3998, u"İşlem bir hata yüzünden geri alındı; yeniden başlatılmalı."_s);
    FetchAllPendingRows();
    engine_->LockForWriting(database);
    if (transaction_ == Transaction::Reading) transaction_ = Transaction::Writing;
}

// Without a transaction of the caller, a batch is a transaction of its own: either all of it is stored, or nothing.
void EmbeddedDriver::EndBatch(bool succeeded) {
    if (transaction_ == Transaction::Writing) {
        if (!engine_->IsInTransaction()) transaction_ = Transaction::Lost;
        return;
    }
    if (batchDepth_ > 0 || !engine_->IsInTransaction()) return;
    EndTransaction(succeeded ? u"COMMIT"_s : u"ROLLBACK"_s);
}

void EmbeddedDriver::EndTransaction(const QString& word) {
    FetchAllPendingRows();
    try {
        engine_->Run(word);
    } catch (...) {
        if (engine_->IsInTransaction()) engine_->Run(u"ROLLBACK"_s);
        throw;
    }
    engine_->UpdateStatistics();
}

void EmbeddedDriver::Begin() {
    if (InTransaction()) RaiseSqlError(3988, u"Zaten açık bir işlem var."_s);
    transaction_ = Transaction::Reading;
}

void EmbeddedDriver::Commit() {
    if (!InTransaction()) RaiseSqlError(3902, u"Açık işlem yok."_s);
    const Transaction state = std::exchange(transaction_, Transaction::None);
    if (state == Transaction::Lost) RaiseSqlError(3998, u"İşlem bir hata yüzünden geri alınmıştı; kayıt yapılmadı."_s);
    if (state == Transaction::Writing) EndTransaction(u"COMMIT"_s);
}

void EmbeddedDriver::RollBack() {
    if (!InTransaction()) RaiseSqlError(3903, u"Açık işlem yok."_s);
    transaction_ = Transaction::None;
    if (engine_->IsInTransaction()) EndTransaction(u"ROLLBACK"_s);
}

void EmbeddedDriver::Cancel() {
    engine_->cancelled = true;
    sqlite3_interrupt(engine_->Handle());
}

[[maybe_unused]] const bool registered = [] {
    SqlDrivers::Register(u"Embedded"_s, [](const ConnectionSettings& settings) -> std::unique_ptr<SqlDriver> {
        return std::make_unique<EmbeddedDriver>(settings);
    });
    return true;
}();

}  // namespace
