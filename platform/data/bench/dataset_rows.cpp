/*
 * Times two ways of reading the same SQLite table: stepping a raw statement, and walking a
 * TADOQuery. Both use one shared object, which fills the table through a raw handle while its
 * TADOConnection has the same file open. Each loop adds up text lengths and numbers from the ten
 * columns, so the two do comparable work per row.
 */
#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <QTemporaryDir>

#include "platform/data/ado.h"
#include "platform/data/embedded/definition.h"
#include "platform/runtime/string_list.h"

// Reads all values of 100,000 payroll lines with ten columns: once by the engine's own functions, and once through a
// data set by the names of its fields.

namespace {

class PayrollLines {
public:
    // The INSERT needs PUAN to exist, so the definition is registered and the connection opened
    // before the raw handle fills the table.
    PayrollLines() {
        DatabaseDefinition definition;
        definition.name = u"bench"_s;
        definition.tables =
            uR"(CREATE TABLE PUAN (ISYERI varchar(8), YIL smallint, AY smallint, SICILNO varchar(10),
            ADI varchar(30), GUN float, BRUT float, NETI float, VERGI float, TARIH datetime))"_s;
        RegisterDatabaseDefinition(definition);
        connection.ConnectionString = u"Provider=Embedded;Definition=bench;Data Source="_s + Path();
        connection.Open();
        sqlite3_open(Path().toUtf8(), &engine);
        sqlite3_exec(engine, R"(WITH RECURSIVE N(I) AS (SELECT 1 UNION ALL SELECT I + 1 FROM N WHERE I < 100000)
            INSERT INTO PUAN SELECT '00000001', 2023, I % 12 + 1, 'S' || I, 'AYŞE YILMAZ ' || I, 30, 10008.0 + I / 7.0,
            8506.8 + I / 9.0, I / 11.0, '2023-01-31' FROM N)",
                     nullptr, nullptr, nullptr);
    }
    ~PayrollLines() { sqlite3_close(engine); }

    TADOConnection connection;
    sqlite3* engine = nullptr;

private:
    QString Path() const { return folder_.filePath(u"bench.db"_s); }
    QTemporaryDir folder_;
};

PayrollLines& SharedPayrollLines() {
    static PayrollLines lines;
    return lines;
}

void ReadWithEngineOnly(benchmark::State& state) {
    for (auto _ : state) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(SharedPayrollLines().engine, "SELECT * FROM PUAN", -1, &statement, nullptr);
        double sum = 0;
        while (sqlite3_step(statement) == SQLITE_ROW) {
            // The numbers follow the column order of the CREATE TABLE, so 9 is TARIH, read as text
            // here. The text must be requested before its byte count, which is then the length in
            // UTF-8.
            for (const int column : {0, 3, 4, 9}) {
                const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
                sum += double(QString::fromUtf8(text, sqlite3_column_bytes(statement, column)).size());
            }
            for (const int column : {1, 2}) sum += sqlite3_column_int(statement, column);
            for (const int column : {5, 6, 7, 8}) sum += sqlite3_column_double(statement, column);
        }
        sqlite3_finalize(statement);
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(ReadWithEngineOnly)->Unit(benchmark::kMillisecond);

void ReadWithDataSet(benchmark::State& state) {
    TADOQuery query;
    query.SetConnection(&SharedPayrollLines().connection);
    query.SQL().SetText(u"SELECT * FROM PUAN"_s);
    for (auto _ : state) {
        double sum = 0;
        // CursorLocation is Client by default, so Open copies all rows into memory and the loop
        // only walks over them. Both are measured, as is the lookup by name for each value.
        for (query.Open(); !query.Eof(); query.Next()) {
            for (const char16_t* name : {u"ISYERI", u"SICILNO", u"ADI"})
                sum += double(query.FieldByName(name)->AsString().size());
            for (const char16_t* name : {u"YIL", u"AY"}) sum += double(query.FieldByName(name)->AsInteger());
            for (const char16_t* name : {u"GUN", u"BRUT", u"NETI", u"VERGI"}) sum += query.FieldByName(name)->AsFloat();
            sum += query.FieldByName(u"TARIH")->AsDateTime();
        }
        query.Close();
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(ReadWithDataSet)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
