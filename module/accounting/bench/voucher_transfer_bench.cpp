// Measures the transfer of a large company into finished vouchers, with summed lines and with a line for each employee
// and item. For comparison, the same employees are only calculated. They are copies of the sample's first employee.

#include <benchmark/benchmark.h>

#include "module/accounting/tests/books_desktop.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "tests/bench_support/company_bench.h"

namespace {

struct LargeCompany : BooksDesktop {
    explicit LargeCompany(const benchmark::State& state) { Grow(int(state.range(0))); }
};

void TransferSummedLines(benchmark::State& state) {
    LargeCompany company(state);
    for (auto _ : state) company.Transfer();
}

void TransferSingleLines(benchmark::State& state) {
    LargeCompany company(state);
    company.Do("UPDATE PERSDET SET KUM = 'H' WHERE TIP < 3; UPDATE PERSDET1 SET KUM = 'H' WHERE SIRA_NO = 10");
    for (auto _ : state) company.Transfer();
}

void BareCalculation(benchmark::State& state) {
    LargeCompany company(state);
    for (auto _ : state) {
        const UnchangedPayroll unchanged;
        const PayrollParameters parameters = MirMainForm->GetGlobalQueries().Parameters();
        puantaj_record pj;
        for (const TXQuery& row : Rows(u"SELECT SICILNO FROM SICILAY"_s))
            CalculateBrut2Net(pj, parameters, {.SicilNo = Text(row, u"SICILNO")});
    }
}

BENCHMARK(TransferSummedLines)->Apply(CompanySizes);
BENCHMARK(TransferSingleLines)->Apply(CompanySizes);
BENCHMARK(BareCalculation)->Apply(CompanySizes);

}  // namespace
