// Measures a user column in a report of 10,000 rows. Compares it with only inserting the keys and running the join.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "framework/data/connection_helpers.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/desktop_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/user_columns/user_defined_report_fields_manager.h"
#include "tests/support/company_session.h"
#include "tests/support/sql_recorder.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr int RowCount = 10'000;
// Shared by both benchmarks, so they run the same join. The LEFT JOIN keeps keys that have no
// match in PERKOD5.
const QString Join = u" FROM TBLANAHTARSAHALAR A LEFT JOIN PERKOD5 B ON B.GRUP_KOD=A.#ANAHTAR1"_s;

// Benchmark functions receive nothing but the state, so main passes its objects through these
// pointers. They point to locals of main and must be set before the benchmarks run.
SqlDriver* driver = nullptr;
SqlRecorder* recorder = nullptr;

// The baseline: inserts the 10,000 keys in one transaction, then runs the join and reads its
// result.
void BareLoadAndJoin(benchmark::State& state) {
    for (auto _ : state) {
        driver->Begin();
        for (int row = 1; row <= RowCount; ++row)
            driver->Execute(u"INSERT INTO TBLANAHTARSAHALAR (#SATIRNO, #ANAHTAR1) VALUES (?, ?)"_s,
                            std::vector<Variant>{row, QString::number(row)});
        driver->Commit();
        const auto rows = driver->Execute(u"SELECT B.GRUP_ISIM"_s + Join + u" ORDER BY A.#SATIRNO"_s);
        while (rows->Next()) benchmark::DoNotOptimize(rows->Value(0));
    }
    // Empties the table after the timed part, so the next benchmark doesn't find these keys.
    driver->Execute(u"DELETE FROM TBLANAHTARSAHALAR"_s);
}

void AddUserColumn(benchmark::State& state) {
    const std::unique_ptr<TRaporForm> form(CreateComponent<TRaporForm>(nullptr));
    IRaporBook& book = *form->RaporBook;
    TUserDefinedReportFieldsManager columns;
    columns.UserDefinedKeyFieldList = {{.ColumnUsedQuery = 1}};
    columns.ResultFields = {{.FieldName = u"GRUP_ISIM"_s}};
    columns.QueryText = u"SELECT B.GRUP_ISIM"_s + Join;
    // Row 1 is left free, so key 1 stands in row 2 and key 10,000 in row 10,001. The Validate
    // calls below use the same shift.
    for (int row = 1; row <= RowCount; ++row) book.SetTextRC(row + 1, 1, QString::number(row));
    // Forgets the statements sent so far, so the counters cover just the loop.
    recorder->Clear();
    for (auto _ : state) {
        // Passes on the keys of the whole report first; saving and writing the results follow once
        // for all rows.
        for (int row = 1; row <= RowCount; ++row) columns.Validate(1, 1, QString::number(row), row + 1);
        columns.SaveValidatedResultToDB();
        columns.WriteResultsToRaporBook(book);
    }
    if (book.GetTextRC(RowCount, 2).isEmpty()) state.SkipWithError("rows are missing");
    // Counts the transactions that were committed, and so shows into how many batches the keys
    // were split.
    state.counters["loads"] = double(recorder->Texts().count(u"COMMIT"_s));
    // Counts statements that contain this text, so a DELETE FROM the table would be included as
    // well.
    state.counters["queries"] = double(recorder->Texts().filter(u"FROM TBLANAHTARSAHALAR"_s).size());
}

BENCHMARK(BareLoadAndJoin)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(1);
BENCHMARK(AddUserColumn)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(1);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    const QApplication application(argc, argv);
    const DesktopLibrary desktop;
    CompanySession<> company([](SqlDriver& filled) {
        CreateTestCompany(filled);
        // Removes the sample rows, so the table holds exactly the codes 1 to 10,000 and each key
        // of the report finds one match.
        filled.Execute(u"DELETE FROM PERKOD5"_s);
        filled.Begin();
        for (int code = 1; code <= RowCount; ++code)
            filled.Execute(u"INSERT INTO PERKOD5 (GRUP_KOD, GRUP_ISIM) VALUES (?, 'Muhasebe')"_s,
                           std::vector<Variant>{QString::number(code)});
        filled.Commit();
    });
    SqlRecorder sent(company.Database.ConnectionString());
    OfferedLibrary connections(u"ZelDBXC.DLL"_s);
    // Gives out the connection string of the recorder, so connections opened with these settings
    // pass through it. BareLoadAndJoin uses the driver of the company directly and is not
    // recorded.
    connections.Export<GetZelvarDbxExport>(
        "GetZelvarDBX", [](auto...) { return DbxSettings{.ConnectionString = SqlRecorder::ConnectionString()}; });
    FreeGeneralDll(ConnectionLibrarySlot);
    driver = &company.Database.Driver();
    recorder = &sent;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
