// Measures the month's payment run with its salary file. For comparison, the engine alone calculates the same
// employees.

#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include "module/banks/formats/bank_text_file_manager.h"
#include "module/banks/runs/payment_run.h"
#include "module/banks/runs/salary_file.h"
#include "platform/runtime/string_list.h"
#include "tests/bench_support/company_bench.h"
#include "tests/support/payroll_desktop.h"

namespace {

// Position in the manager's list, counted from 0. It exists only if the database's version passes
// the first version check there; otherwise GetBankByIndex throws.
constexpr int GarantiLayout = 20;

// Growing the company and creating the layouts happen before the loop and aren't timed. Each pass
// creates a payment run and overwrites the same file, so "paid" shows the count of the last pass.
void CreateRunAndWriteFile(benchmark::State& state) {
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

// Both benchmarks take the same company sizes, so their times can be compared size by size.
BENCHMARK(CreateRunAndWriteFile)->Apply(CompanySizes);
BENCHMARK(BareEngine)->Apply(CompanySizes);

}  // namespace
