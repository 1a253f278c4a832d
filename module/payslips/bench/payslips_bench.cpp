// The register and the payslips of a large company, beside the engine's own time for the same employees.

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <QApplication>

#include "framework/foundation/desktop_library.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/payslips/bordro_zarfi.h"
#include "module/payslips/yatay_bordro.h"
#include "platform/controls/standard.h"
#include "tests/support/opened_documents.h"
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

void Register(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    auto& form = desktop.Open<TYatay_bordro>(140);
    for (auto _ : state) state.counters["rows"] = RunReport(form).RaporBook->LastRow();
}

void PdfPayslips(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    const OpenedDocuments opened;
    auto& form = desktop.Open<TBordroZarfi>(141);
    form.basimtip->SetItemIndex(int(PayslipFormat::Design));
    form.cbTopluBasim->SetChecked(true);
    for (auto _ : state) RunReport(form);
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    state.counters["peak_MB"] = double(usage.ru_maxrss) / 1024;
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
BENCHMARK(Register)->Apply(Sizes);
BENCHMARK(PdfPayslips)->Apply(Sizes);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
