// Closes the month of a company whose employees are copies of the sample's first one. The baseline reads the closed
// month's rows once and lets the database copy the rows that a transfer leaves. Each measurement runs once, on a
// company of its own.

#include <benchmark/benchmark.h>

#include "module/period/month_transfer.h"
#include "tests/bench_support/company_bench.h"
#include "tests/support/payroll_desktop.h"

namespace {

void Transfer() {
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, true);
}

void TransferMonth(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)), int(state.range(1)));
    const PeakOfMemory peak;
    for (auto _ : state) Transfer();
    peak.Report(state);
}

void ReadAndWriteRows(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)), int(state.range(1)));
    const CompanyMonth closed = CompanyMonth::Current(u"01"_s);
    Transfer();
    SqlDriver& driver = desktop.Driver();
    const QString ofMonth = closed.ConditionOfAllParts().text;
    for (auto _ : state) {
        driver.Begin();
        for (const QString& table : {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
            for (const auto rows = driver.Execute(Sql(u"SELECT * FROM %1 WHERE %2", Raw(table), Raw(ofMonth)));
                 rows->Next();)
                for (size_t i = 0; i < rows->Columns().size(); ++i) benchmark::DoNotOptimize(rows->Value(int(i)));
        for (const QString& table :
             {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s, u"TBLPUAN"_s, u"TBLKARTX"_s, u"TBLSICILGECMIS"_s})
            CopyRows(driver, table, u"AY"_s, u"3"_s, ofMonth);
        driver.Commit();
    }
}

void Sizes(benchmark::internal::Benchmark* each) {
    each->ArgNames({"employees", "history"})
        ->ArgsProduct({{1'000, 10'000}, {1, 36}})
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
}
BENCHMARK(TransferMonth)->Apply(Sizes);
BENCHMARK(ReadAndWriteRows)->Apply(Sizes);

}  // namespace
