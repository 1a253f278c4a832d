#include "tests/bench_support/company_bench.h"

#include "framework/data/sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "tests/support/payroll_desktop.h"

void CompanySizes(benchmark::internal::Benchmark* each) {
    each->ArgName("employees")
        ->Arg(1'000)
        ->Arg(10'000)
        ->Iterations(1)
        ->MeasureProcessCPUTime()
        ->Unit(benchmark::kMillisecond);
}

void BareEngine(benchmark::State& state) { BareEngineWithHistory(state, 0); }

void BareEngineWithHistory(benchmark::State& state, int months) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)), months);
    const CompanyMonth month = CompanyMonth::Current();
    const QStringList numbers = desktop.Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition()));
    const TBordroGlobalQueries queries(month);
    for (auto _ : state) {
        const UnchangedPayroll unchanged;
        puantaj_record Pj;
        for (const QString& number : numbers) CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = number});
    }
}
