// Measures tax reports of a large company with a year of closed months. The baseline is the payroll calculation alone
// for the same employees.

#include <benchmark/benchmark.h>

#include "framework/data/sql.h"
#include "module/engine/results/month_results.h"
#include "tests/bench_support/company_bench.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"

namespace {

struct LargeCompany : PayrollDesktop {
    explicit LargeCompany(benchmark::State& state) {
        Change(
            u"UPDATE TBLSICILAY SET KHK687_GV_TERKIN = 'E'; UPDATE TBLKODPRM SET ASGARIUCRETBAZYIL = 2023, "
            "ASGARIUCRETBAZAY = 1"_s);
        Grow(int(state.range(0)), 12);
    }
};

void BareResultsOfCompanies(benchmark::State& state) {
    LargeCompany desktop(state);
    const CompanyMonth month = CompanyMonth::Current();
    for (auto _ : state) {
        TXQuery employees(nullptr);
        employees.RecSQL(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition()));
        ResultsOfCompanies payrolls(employees);
        for (const TXQuery& row : Rows(employees)) payrolls.Of(month.company).OpenPart(Text(row, u"SICILNO"));
    }
}

void Report(benchmark::State& state, int program) {
    LargeCompany desktop(state);
    auto& form = desktop.Open<TOnSorguForm>(program);
    for (auto _ : state) state.counters["rows"] = RunReport(form).RaporBook->LastRow();
}

BENCHMARK(BareResultsOfCompanies)->Apply(CompanySizes);
BENCHMARK_CAPTURE(Report, Workers, 269)->Apply(CompanySizes);
BENCHMARK_CAPTURE(Report, Support, 259)->Apply(CompanySizes);
BENCHMARK_CAPTURE(Report, Decree687, 265)->Apply(CompanySizes);

}  // namespace
