// Measures SGK's lists and forms for a large company. The baseline is the payroll calculation alone for the same
// employees.

#include <benchmark/benchmark.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/reports/graphic_report_library.h"
#include "tests/bench_support/company_bench.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"

namespace {

// Runs a program until its report is complete, or the pages of its form are laid out.
template <int program>
void Program(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    OfferedLibrary printer(GraphicReportLibraryName.toString());
    printer.Export<RunGraphicReport>("RaporCalistir", [&](DataGlobal, QString request, double, double) {
        state.counters["pages"] = GraphicReportPages(request).PageCount();
    });
    auto& form = desktop.Open<TOnSorguForm>(program);
    for (auto _ : state) {
        ClickOn(*form.RaporBtn1);
        AwaitReports();
    }
}

BENCHMARK(BareEngine)->Apply(CompanySizes);
BENCHMARK(Program<155>)->Name("InsuranceSummary")->Apply(CompanySizes);
BENCHMARK(Program<204>)->Name("MissingDays")->Apply(CompanySizes);
BENCHMARK(Program<230>)->Name("LabourForce")->Apply(CompanySizes);
BENCHMARK(Program<229>)->Name("OnePageEach")->Apply(CompanySizes);

}  // namespace
