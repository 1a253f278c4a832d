// Measures how long it takes to assign, copy and gross up payroll lines in a company that consists of copies of the
// sample's first employee. The baseline only reads each employee's month and writes one line of it.

#include <benchmark/benchmark.h>

#include "framework/data/sql.h"
#include "module/utilities/gross_up_runs.h"
#include "module/utilities/line_assignment.h"
#include "module/utilities/line_moves.h"
#include "tests/bench_support/company_bench.h"
#include "tests/support/payroll_desktop.h"

namespace {

constexpr ItemKey Bonus{Allowance, 5};

void Measure(benchmark::State& state, void (*work)(const CompanyRun&)) {
    PayrollDesktop desktop;
    desktop.Change(Sql(u"UPDATE TBLPUANTAJ SET NETI = 1000 WHERE %1", Bonus.Condition()));
    desktop.Grow(int(state.range(0)), 1);
    for (auto _ : state) {
        BatchRun run({});
        SelectedEmployees::AllOf(CompanyMonth::Current()).Together(run, work);
    }
}

void BareRows(const CompanyRun& company) {
    company.ForEachEmployee(
        [](const TXQuery& SicilAy) { ExecuteSql(LineUpdate(EmployeeMonth::OfRow(SicilAy), Bonus, u"TUTAR = 1"_s)); });
}
void Assign(const CompanyRun& company) { AssignLines(company, {.item = Bonus, .enteredNumber = 3}); }
void Copy(const CompanyRun& company) { CopyLines(company, {.source = company.month.Shifted(-1)}); }
void GrossUp(const CompanyRun& company) { GrossUpItems(company, {Bonus}, true); }

BENCHMARK_CAPTURE(Measure, BareRows, BareRows)->Apply(CompanySizes);
BENCHMARK_CAPTURE(Measure, Assign, Assign)->Apply(CompanySizes);
BENCHMARK_CAPTURE(Measure, Copy, Copy)->Apply(CompanySizes);
BENCHMARK_CAPTURE(Measure, GrossUp, GrossUp)->Apply(CompanySizes);

}  // namespace
