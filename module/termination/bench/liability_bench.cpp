// The liability report of a large company with three years behind it, beside the engine's own time for its month.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "framework/controls/zel_mask_edit.h"
#include "framework/foundation/desktop_library.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/termination/kidem_yuku_form.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr int Months = 36;

void BareEngine(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)), Months);
    const CompanyMonth month = CompanyMonth::Current();
    const QStringList numbers = desktop.Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition()));
    const TBordroGlobalQueries queries(month);
    for (auto _ : state) {
        const UnchangedPayroll unchanged;
        puantaj_record Pj;
        for (const QString& number : numbers) CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = number});
    }
}

void Liability(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)), Months);
    auto& form = desktop.Open<TKidemYukuForm>(70);
    form.CikisTar->SetText(DateToText(CompanyMonth::Current().LastDay()));
    for (auto _ : state) state.counters["rows"] = RunReport(form).RaporBook->LastRow();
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
BENCHMARK(Liability)->Apply(Sizes);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
