// Assigning, copying and grossing up in a company of copies of the sample's first employee, beside the bare cost of
// their rows: each employee's month read, and one of his lines written.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "framework/data/sql.h"
#include "framework/foundation/desktop_library.h"
#include "module/utilities/gross_up_runs.h"
#include "module/utilities/line_assignment.h"
#include "module/utilities/line_moves.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr PayrollItem Bonus{AllowanceKind, 5};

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
void Assign(const CompanyRun& company) { AssignLines(company, {.item = Bonus, .figure = 3}); }
void Copy(const CompanyRun& company) { CopyLines(company, {.source = company.month.Shifted(-1)}); }
void GrossUp(const CompanyRun& company) { GrossUpItems(company, {Bonus}); }

void Sizes(benchmark::internal::Benchmark* each) {
    each->ArgName("employees")->Arg(1'000)->Arg(10'000)->Iterations(1)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(Measure, BareRows, BareRows)->Apply(Sizes);
BENCHMARK_CAPTURE(Measure, Assign, Assign)->Apply(Sizes);
BENCHMARK_CAPTURE(Measure, Copy, Copy)->Apply(Sizes);
BENCHMARK_CAPTURE(Measure, GrossUp, GrossUp)->Apply(Sizes);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
