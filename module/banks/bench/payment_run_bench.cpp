// The month's payment run and its salary file, beside the engine's own time for the same employees.

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QTemporaryDir>

#include "framework/data/sql.h"
#include "framework/foundation/desktop_library.h"
#include "module/banks/formats/bank_text_file_manager.h"
#include "module/banks/runs/payment_run.h"
#include "module/banks/runs/salary_file.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "platform/runtime/string_list.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr int GarantiLayout = 20;

void RunAndFile(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    const QTemporaryDir folder;
    const TBankTextFileManager layouts;
    for (auto _ : state) {
        BatchRun run(PaymentRunJob());
        CreatePaymentRun(run, {});
        TXQuery employees(nullptr);
        employees.SQL()->SetText(u"SELECT ISYERI, SICILNO, ADI, SOYADI FROM SICILAYOTR ORDER BY ISYERI, SICILNO"_s);
        const TInfo info{.BankaKodu = u"0999"_s, .DosyaAdi = folder.filePath(u"maas.txt"_s)};
        state.counters["paid"] = WriteSalaryFile(layouts.GetBankByIndex(GarantiLayout), {employees, info}).count;
    }
}

void BareEngine(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    const CompanyMonth month = CompanyMonth::Current();
    QStringList numbers;
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition())))
        numbers.append(Text(row, u"SICILNO"));
    const TBordroGlobalQueries queries(month);
    for (auto _ : state) {
        const UnchangedPayroll unchanged;
        puantaj_record Pj;
        for (const QString& number : numbers) CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = number});
    }
}

void Sizes(benchmark::internal::Benchmark* each) {
    each->ArgName("employees")->Arg(1'000)->Arg(10'000)->Iterations(1)->Unit(benchmark::kMillisecond);
}
BENCHMARK(RunAndFile)->Apply(Sizes);
BENCHMARK(BareEngine)->Apply(Sizes);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
