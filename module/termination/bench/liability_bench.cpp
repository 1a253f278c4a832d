// Measures the liability report of a large company with three years of history. For comparison, the engine alone
// calculates the current month.

#include <benchmark/benchmark.h>

#include "framework/controls/zel_mask_edit.h"
#include "module/termination/kidem_yuku_form.h"
#include "tests/bench_support/company_bench.h"
#include "tests/bench_support/counted_statements.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"

namespace {

constexpr int HistoryMonthCount = 36;

// Runs the report for the last day of the month that lies `monthsBack` months before the current one.
void RunLiabilityReport(benchmark::State& state, int monthsBack) {
    const CountedStatements statements;
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)), HistoryMonthCount);
    auto& form = desktop.Open<TKidemYukuForm>(70);
    form.CikisTar->SetText(DateToText(CompanyMonth::Current().Shifted(-monthsBack).LastDay()));
    const int before = statements.Count();
    for (auto _ : state) state.counters["rows"] = RunReport(form).RaporBook->LastRow();
    state.counters["statements_each"] = double(statements.Count() - before) / double(state.range(0));
}

BENCHMARK_CAPTURE(BareEngineWithHistory, ThreeYears, HistoryMonthCount)->Apply(CompanySizes);
BENCHMARK_CAPTURE(RunLiabilityReport, Today, 0)->Apply(CompanySizes);
BENCHMARK_CAPTURE(RunLiabilityReport, LastMonth, 1)->Apply(CompanySizes);

}  // namespace
