// Measures one month of a company with 10,000 employees and 36 months of history, in the order in which the clerk
// works. Each run is compared with the bare cost of its rows: the driver reads the month once, and the database itself
// writes as many rows as the run stores. The statements for each employee are counted, too, since they matter most on
// a server. EMPLOYEES sets another size.

#include <benchmark/benchmark.h>

#include <QApplication>
#include <ctime>

#include "framework/foundation/desktop_library.h"
#include "module/office/tests/large_month.h"
#include "tests/bench_support/counted_statements.h"
#include "tests/support/temporary_home.h"

namespace {

double CpuSeconds(const std::function<void()>& work) {
    const std::clock_t start = std::clock();
    work();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
}

// The rows that a run stores. For the comparison they are copied with another value in `keyColumn`.
struct WrittenRows {
    QString table, keyColumn = u"AY"_s, value = u"3"_s;
};

class MeasuredMonth : public CountedStatements, public LargeMonth {
public:
    MeasuredMonth()
        : LargeMonth(qEnvironmentVariableIsSet("EMPLOYEES") ? qEnvironmentVariableIntValue("EMPLOYEES") : 10'000, 36) {}

    // Measures the bare cost of reading the month and writing the rows. What is written are copies of the month's own
    // rows, and is rolled back.
    double BareSeconds(const std::vector<WrittenRows>& written) {
        // Reads the payroll lines by employee. By the index of the month, the database would scan the whole file for
        // each item.
        const QString selects[] = {
            Sql(u"SELECT * FROM TBLSICILAY WHERE %1", OfMonth()),
            Sql(u"SELECT * FROM TBLPUANTAJ WHERE %1 AND SICILNO IN (SELECT SICILNO FROM TBLSICILAY WHERE %1) ORDER BY "
                "SICILNO",
                OfMonth())};
        Driver().Begin();
        const double seconds = CpuSeconds([&] {
            for (const QString& select : selects)
                for (const auto rows = Driver().Execute(select); rows->Next();)
                    for (size_t i = 0; i < rows->Columns().size(); ++i) benchmark::DoNotOptimize(rows->Value(int(i)));
            for (const WrittenRows& rows : written)
                CopyRows(Driver(), rows.table, rows.keyColumn, rows.value,
                         rows.keyColumn == u"AY" ? OfMonth().text : u"1 = 1"_s);
        });
        Driver().RollBack();
        return seconds;
    }
};

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    MeasuredMonth month;
    const int employees = month.Employees();
    const struct {
        const char* name;
        int (LargeMonth::*work)();
        std::vector<WrittenRows> written;
    } runs[] = {
        {"Calculation", &LargeMonth::Calculation},
        {"Register", &LargeMonth::Register},
        {"Payslips", &LargeMonth::Payslips},
        {"BankFile", &LargeMonth::BankFile, {{u"TBLBANKA"_s, u"ISYERI"_s, u"'99'"_s}}},
        {"Declaration", &LargeMonth::Declaration},
        {"Voucher", &LargeMonth::Voucher, {{u"TBLMUHAGEC"_s}, {u"TBLMUHDETAY"_s}}},
        {"Difference", &LargeMonth::Difference, {{u"TBLPUANTAJ"_s}}},
        {"DifferenceRegister", &LargeMonth::DifferenceRegister},
        {"DifferencePayslips", &LargeMonth::DifferencePayslips},
        {"DifferencePayments", &LargeMonth::DifferencePayments, {{u"TBLBANKA"_s, u"ISYERI"_s, u"'99'"_s}}},
        {"NetDifference", &LargeMonth::NetDifference, {{u"TBLPUANTAJ"_s}}},
        {"Closing",
         &LargeMonth::Closing,
         {{u"TBLSICILAY"_s}, {u"TBLPUANTAJ"_s}, {u"TBLPUAN"_s}, {u"TBLKARTX"_s}, {u"TBLSICILGECMIS"_s}}},
    };
    const auto measure = [&](benchmark::State& state, const auto& run) {
        double seconds = 0;
        int served = 0;
        const int sent = month.Count();
        for (auto _ : state) seconds = CpuSeconds([&] { served = (month.*run.work)(); });
        state.counters["statements_each"] = double(month.Count() - sent) / employees;
        const double bare = month.BareSeconds(run.written);
        state.counters["bare_s"] = bare;
        state.counters["times_bare"] = seconds / bare;
        state.counters["served"] = served;
        if (!month.HasProcessedAll(served)) state.SkipWithError("the run has left employees out");
    };
    for (const auto& run : runs)
        benchmark::RegisterBenchmark(run.name, [&](benchmark::State& state) { measure(state, run); })
            ->Iterations(1)
            ->MeasureProcessCPUTime()
            ->Unit(benchmark::kSecond);
    benchmark::RunSpecifiedBenchmarks();
}
