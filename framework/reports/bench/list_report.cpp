// Measures a report of 100,000 rows with 4 texts and 16 amounts each, from its query to the book and a spreadsheet
// file. Compares it with the query alone, and with the query and the spreadsheet library without a report.

#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <xlsxwriter.h>

#include <QApplication>
#include <QElapsedTimer>
#include <QTimer>

#include "framework/data/sql.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/desktop_library.h"
#include "framework/reports/list_report_thread.h"
#include "framework/reports/rapor_form.h"
#include "tests/support/company_session.h"
#include "tests/support/report_user.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr int Texts = 4;
constexpr int Columns = 20;

// Five copies of the digits 0 to 9 are cross joined into N from 0 to 99,999, so no large table is
// needed. Digits 3, 2, 1, 0 and 0 give 123. For N = 8 the column C0 is the name followed by 8, and
// C4 is 8 * 1.25 + 4 = 14.
QString Select() {
    const QString digits =
        u"(SELECT 0 AS N UNION SELECT 1 UNION SELECT 2 UNION SELECT 3 UNION SELECT 4 UNION SELECT 5 "
        "UNION SELECT 6 UNION SELECT 7 UNION SELECT 8 UNION SELECT 9)"_s;
    QStringList columns;
    for (int col = 0; col < Columns; ++col)
        columns.append(col < Texts ? Sql(u"'Ayşe Çağlayan ' + CAST(N + %1 AS varchar(9)) AS C%1", col)
                                   : Sql(u"CAST(N AS float) * 1.25 + %1 AS C%1", col));
    return Sql(
        u"SELECT %1 FROM (SELECT A.N + 10 * B.N + 100 * C.N + 1000 * D.N + 10000 * E.N AS N "
        "FROM %2 A, %2 B, %2 C, %2 D, %2 E) NUMBERS",
        Raw{columns.join(u',')}, Raw{digits});
}

class TLongReport : public TListReportThread {
    using TListReportThread::TListReportThread;

    void BuildReport() override {
        std::vector<ReportColumn> columns(Texts, {u"Adı"_s});
        // The vector holds the 4 text columns already; resize adds 16 copies of the amount column
        // behind them.
        columns.resize(Columns, AmountColumn(u"Tutar"_s));
        WriteHeader(columns);
        TXQuery rows(nullptr);
        OpenSelected(rows, Select());
        ForEachRow(rows, [&] {
            Values values;
            for (int col = 0; col < Columns; ++col) values.push_back(rows.Field(col)->Value());
            WriteRow(std::move(values));
        });
    }
};

// The lower bound for the report: it runs the same query and reads the same fields. DoNotOptimize
// keeps the compiler from dropping the unused values.
void BareQuery(benchmark::State& state) {
    for (auto _ : state)
        for (const TXQuery& row : Rows(Select()))
            for (int col = 0; col < Columns; ++col) benchmark::DoNotOptimize(row.Field(col)->Value());
}

void BareQueryAndLibrary(benchmark::State& state) {
    const QTemporaryDir folder;
    for (auto _ : state) {
        // In this mode the library holds just the current row in memory, so rows have to be
        // written in ascending order, as the loop does.
        lxw_workbook_options options{.constant_memory = LXW_TRUE};
        lxw_workbook* book = workbook_new_opt(qPrintable(folder.filePath(u"bare.xlsx"_s)), &options);
        lxw_worksheet* sheet = workbook_add_worksheet(book, nullptr);
        lxw_row_t at = 0;
        for (const TXQuery& row : Rows(Select())) {
            for (lxw_col_t col = 0; col < Texts; ++col)
                worksheet_write_string(sheet, at, col, row.Field(col)->AsString().toUtf8().constData(), nullptr);
            for (lxw_col_t col = Texts; col < Columns; ++col)
                worksheet_write_number(sheet, at, col, row.Field(col)->AsFloat(), nullptr);
            ++at;
        }
        // Writes the file and frees the workbook with its sheet, so neither pointer may be used
        // afterwards.
        workbook_close(book);
    }
}

// With the argument 1 the report is also saved as a spreadsheet file.
void Report(benchmark::State& state) {
    const QTemporaryDir folder;
    // The longest time in milliseconds between two ticks of the timer below. The ticks arrive
    // through the event loop of this thread, so a long gap means that the window could not react
    // for that time.
    qint64 longestSilence = 0;
    for (auto _ : state) {
        const std::unique_ptr<TRaporForm> form(CreateComponent<TRaporForm>(nullptr));
        if (state.range(0)) form->ExcelFileName = folder.filePath(u"report.xlsx"_s);
        form->UseWholeNumbers();
        form->Show();
        QElapsedTimer silence;
        QTimer pulse;
        QObject::connect(&pulse, &QTimer::timeout, [&] {
            // restart() returns the time since the previous tick and begins the next measurement.
            // If the loop is blocked from 5 ms to 80 ms, the next tick yields 75. Ticks after the
            // end of the report don't count.
            if (!form->Bitti) longestSilence = std::max(longestSilence, silence.restart());
        });
        // Must run before the first tick, which measures from here.
        silence.start();
        pulse.start(5);
        TRaporThread::Run<TLongReport>(*form);
        AwaitReports();
        // The header takes one row in addition to the 100,000 records.
        if (form->RaporBook->LastRow() != 100'001) state.SkipWithError("rows are missing");
    }
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // Linux reports this in kilobytes. It is the peak of the whole process and doesn't fall again,
    // so it includes the benchmarks that ran before.
    state.counters["peak_MB"] = double(usage.ru_maxrss) / 1024;
    state.counters["longest_silence_ms"] = double(longestSilence);
}

BENCHMARK(BareQuery)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(1);
BENCHMARK(BareQueryAndLibrary)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(1);
// The CPU time of the whole process is measured so that work in other threads counts too. One
// iteration is enough for a run of this length.
BENCHMARK(Report)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(1);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    const QApplication application(argc, argv);
    const DesktopLibrary desktop;
    // Declared last and therefore destroyed first, while the QApplication still exists.
    const CompanySession<> company([](SqlDriver& driver) { CreateTestCompany(driver); });
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
