// The institution's lists for a large company, beside the engine's own time for the same employees.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/desktop_library.h"
#include "framework/reports/graphic_report_library.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/sgk_forms/company_payroll.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"
#include "tests/support/temporary_home.h"

namespace {

void BareEngine(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    const CompanyMonth month = CompanyMonth::Current();
    const QStringList numbers = desktop.Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition()));
    const TBordroGlobalQueries queries(month);
    for (auto _ : state) {
        const UnchangedPayroll unchanged;
        puantaj_record Pj;
        for (const QString& number : numbers) CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = number});
    }
}

// Until the report stands, or the form's pages are laid out.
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

void Sizes(benchmark::internal::Benchmark* each) {
    each->ArgName("employees")
        ->Arg(1'000)
        ->Arg(10'000)
        ->Iterations(1)
        ->MeasureProcessCPUTime()
        ->Unit(benchmark::kMillisecond);
}
BENCHMARK(BareEngine)->Apply(Sizes);
BENCHMARK(Program<155>)->Name("InsuranceSummary")->Apply(Sizes);
BENCHMARK(Program<204>)->Name("MissingDays")->Apply(Sizes);
BENCHMARK(Program<230>)->Name("LabourForce")->Apply(Sizes);
BENCHMARK(Program<229>)->Name("OnePageEach")->Apply(Sizes);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
