// Measures the payroll register and the payslips of a large company. For comparison, the engine alone calculates the
// same employees.

#include <benchmark/benchmark.h>

#include "module/payslips/bordro_zarfi.h"
#include "module/payslips/yatay_bordro.h"
#include "platform/controls/standard.h"
#include "tests/bench_support/company_bench.h"
#include "tests/support/opened_documents.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"

namespace {

// The payroll is enlarged and the window opened before the loop, so neither is part of the
// measured time. The counter keeps the row count of the last run.
void RunRegister(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    auto& form = desktop.Open<TYatay_bordro>(140);
    for (auto _ : state) state.counters["rows"] = RunReport(form).RaporBook->LastRow();
}

void WritePdfPayslips(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    const OpenedDocuments opened;
    auto& form = desktop.Open<TBordroZarfi>(141);
    form.basimtip->SetItemIndex(int(PayslipFormat::Design));
    // The run's options take asOnePdf from this box.
    form.cbTopluBasim->SetChecked(true);
    // Created after the payroll and the window, directly before the loop.
    const PeakOfMemory peak;
    for (auto _ : state) RunReport(form);
    peak.Report(state);
}

// The three share their company sizes, so their times can be compared size by size.
BENCHMARK(BareEngine)->Apply(CompanySizes);
BENCHMARK(RunRegister)->Apply(CompanySizes);
BENCHMARK(WritePdfPayslips)->Apply(CompanySizes);

}  // namespace
