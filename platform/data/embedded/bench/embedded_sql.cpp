// Compares the embedded database with the bare SQLite library, for the same rows and the same statements.

#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <QTemporaryDir>

#include "platform/data/embedded/definition.h"

namespace {

constexpr int SelectCount = 10000;
constexpr int InsertCount = 10000;
constexpr int RowCount = 100000;

// %1 is the place for a collation. BareDatabase leaves it empty and so compares bytes, while
// EmbeddedDatabase puts COLLATE TRSQL there, so the driver's times include the cost of that
// collation.
constexpr auto TableColumns =
    "(CODE varchar(8)%1, NUMBER varchar(15)%1, NAME varchar(50)%1, WAGE float, BORN date, "
    "PRIMARY KEY (CODE, NUMBER))";

QString NumberText(int i) { return QString::number(100000 + i); }
QString SelectText(int i) {
    return u"SELECT NAME, WAGE FROM PERSON WHERE CODE='01' AND NUMBER='%1'"_s.arg(NumberText(i));
}
// For i = 7 this gives the number 100007, the name AYŞE 100007 and the wage 7.5: the first arg()
// fills both %1, the second the %2 in front of .5.
QString InsertText(int i) {
    return u"INSERT INTO PERSON (CODE, NUMBER, NAME, WAGE, BORN) VALUES ('01','%1','AYŞE %1',%2.5,'1990-05-01')"_s
        .arg(NumberText(i))
        .arg(i);
}

class BareDatabase {
public:
    BareDatabase() {
        sqlite3_open(folder_.filePath(u"bare.db"_s).toUtf8().constData(), &handle_);
        // These are the settings that OpenDatabaseFile uses, so both sides commit under the same
        // rules.
        Run("PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL");
        Run("CREATE TABLE PERSON " + QByteArray(TableColumns).replace("%1", ""));
    }
    ~BareDatabase() { sqlite3_close(handle_); }
    void Run(const QByteArray& text) { sqlite3_exec(handle_, text.constData(), nullptr, nullptr, nullptr); }
    sqlite3_stmt* Prepare(const QByteArray& text) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(handle_, text.constData(), int(text.size()), &statement, nullptr);
        return statement;
    }
    void Fill(int rows) {
        // One transaction holds all rows; otherwise each INSERT would be committed, and flushed to
        // disk, on its own.
        Run("BEGIN");
        for (int i = 0; i < rows; ++i) Run(InsertText(i).toUtf8());
        Run("COMMIT");
    }

private:
    QTemporaryDir folder_;
    sqlite3* handle_ = nullptr;
};

class EmbeddedDatabase {
public:
    EmbeddedDatabase() {
        DatabaseDefinition definition;
        definition.name = u"bench"_s;
        definition.tables =
            u"CREATE TABLE TBLPERSON "_s + QString::fromLatin1(TableColumns).replace(u"%1"_s, u" COLLATE TRSQL"_s);
        definition.derived = u"CREATE VIEW PERSON AS SELECT PERSON.* FROM TBLPERSON PERSON"_s;
        // Makes the view PERSON writable, so that the text from InsertText works here too,
        // although the rows go to TBLPERSON.
        definition.views = {{u"PERSON"_s, u"TBLPERSON"_s, {}}};
        // Must come before Open, because the connection string only names the definition. Each
        // further instance registers it again, and the name bench then leads to the newest one.
        RegisterDatabaseDefinition(definition);
        driver = SqlDrivers::Open(ConnectionSettings::Parse(u"Provider=Embedded;Definition=bench;Data Source="_s +
                                                            folder_.filePath(u"embedded.db"_s)));
    }
    void Fill(int rows) {
        driver->Begin();
        for (int i = 0; i < rows; ++i) driver->Execute(InsertText(i));
        driver->Commit();
    }

private:
    // Declared before `driver` because members are destroyed in reverse order: the connection
    // closes first, then the folder is deleted with its file.
    QTemporaryDir folder_;

public:
    std::unique_ptr<SqlDriver> driver;
};

// Decodes texts to QString, so the library's times include that conversion. DoNotOptimize keeps
// the compiler from dropping values that nobody uses.
void ReadBareRow(sqlite3_stmt* statement, int columns) {
    for (int i = 0; i < columns; ++i) {
        if (sqlite3_column_type(statement, i) == SQLITE_FLOAT)
            benchmark::DoNotOptimize(sqlite3_column_double(statement, i));
        else
            benchmark::DoNotOptimize(
                QString::fromUtf8(reinterpret_cast<const char*>(sqlite3_column_text(statement, i))));
    }
}

// Compiles each query from its text again, for comparison with SelectWithDriver, which sends the
// same texts. One iteration runs all 10000 queries, so a reported 50 ms means 5 µs per query.
void SelectTextsWithLibrary(benchmark::State& state) {
    BareDatabase bare;
    bare.Fill(SelectCount);
    for (auto _ : state)
        for (int i = 0; i < SelectCount; ++i) {
            sqlite3_stmt* statement = bare.Prepare(SelectText(i).toUtf8());
            while (sqlite3_step(statement) == SQLITE_ROW) ReadBareRow(statement, 2);
            sqlite3_finalize(statement);
        }
}

void SelectPreparedWithLibrary(benchmark::State& state) {
    BareDatabase bare;
    bare.Fill(SelectCount);
    sqlite3_stmt* statement = bare.Prepare("SELECT NAME, WAGE FROM PERSON WHERE CODE=? AND NUMBER=?");
    for (auto _ : state)
        for (int i = 0; i < SelectCount; ++i) {
            const QByteArray number = NumberText(i).toUtf8();
            sqlite3_bind_text(statement, 1, "01", 2, SQLITE_STATIC);
            // SQLITE_STATIC tells SQLite not to copy the text, so `number` must live until the
            // last step of this round.
            sqlite3_bind_text(statement, 2, number.constData(), int(number.size()), SQLITE_STATIC);
            while (sqlite3_step(statement) == SQLITE_ROW) ReadBareRow(statement, 2);
            // SQLite refuses new bindings for a statement that has been stepped and not reset.
            sqlite3_reset(statement);
        }
    sqlite3_finalize(statement);
}

void SelectWithDriver(benchmark::State& state) {
    EmbeddedDatabase embedded;
    embedded.Fill(SelectCount);
    for (auto _ : state)
        for (int i = 0; i < SelectCount; ++i) {
            const std::unique_ptr<SqlRows> rows = embedded.driver->Execute(SelectText(i));
            while (rows->Next())
                for (int column = 0; column < 2; ++column) benchmark::DoNotOptimize(rows->Value(column));
        }
}

// One statement returns 100000 rows with five columns, so reading 500000 values outweighs
// compiling it.
void ReadRowsWithLibrary(benchmark::State& state) {
    BareDatabase bare;
    bare.Fill(RowCount);
    for (auto _ : state) {
        sqlite3_stmt* statement = bare.Prepare("SELECT * FROM PERSON");
        while (sqlite3_step(statement) == SQLITE_ROW) ReadBareRow(statement, 5);
        sqlite3_finalize(statement);
    }
}

void ReadRowsWithDriver(benchmark::State& state) {
    EmbeddedDatabase embedded;
    embedded.Fill(RowCount);
    for (auto _ : state) {
        const std::unique_ptr<SqlRows> rows = embedded.driver->Execute(u"SELECT * FROM PERSON"_s);
        while (rows->Next())
            for (int column = 0; column < 5; ++column) benchmark::DoNotOptimize(rows->Value(column));
    }
}

// Each iteration needs an empty database, because a second Fill would repeat the primary keys from
// '01', '100000' on. Creating and deleting it is not timed, but the commit in Fill is.
void InsertWithLibrary(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto bare = std::make_unique<BareDatabase>();
        state.ResumeTiming();
        bare->Fill(InsertCount);
        state.PauseTiming();
        bare.reset();
        state.ResumeTiming();
    }
}

void InsertWithDriver(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto embedded = std::make_unique<EmbeddedDatabase>();
        state.ResumeTiming();
        embedded->Fill(InsertCount);
        state.PauseTiming();
        // Destroyed here and not at the end of the scope, so that closing the connection and
        // deleting the folder fall into the pause.
        embedded.reset();
        state.ResumeTiming();
    }
}

BENCHMARK(SelectTextsWithLibrary)->Unit(benchmark::kMillisecond);
BENCHMARK(SelectPreparedWithLibrary)->Unit(benchmark::kMillisecond);
BENCHMARK(SelectWithDriver)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadRowsWithLibrary)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadRowsWithDriver)->Unit(benchmark::kMillisecond);
BENCHMARK(InsertWithLibrary)->Unit(benchmark::kMillisecond);
BENCHMARK(InsertWithDriver)->Unit(benchmark::kMillisecond);

}  // namespace

// Stands outside the unnamed namespace because it defines main().
BENCHMARK_MAIN();
