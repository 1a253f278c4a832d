// Measures the time from PageDown until the next employee's calculated month is on the screen, in a company of 10,000
// with three years of history, and the calculation alone for comparison.

#include <benchmark/benchmark.h>

#include "framework/controls/key_edit.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/custom_prm.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/entry/puan_bil_form.h"
#include "tests/support/payroll_desktop.h"

namespace {

constexpr int EmployeeCount = 10'000;
constexpr int MonthCount = 36;

PayrollDesktop& Desktop() {
    static auto* desktop = [] {
        auto* made = new PayrollDesktop(CreateSampleCompany);  // lives as long as the program
        made->Grow(EmployeeCount, MonthCount);
        return made;
    }();
    return *desktop;
}

void ShowNextEmployee(benchmark::State& state) {
    auto& form = Desktop().Open<TPuanBilForm>(24);
    Type(u"200000"_s);
    Press("Tab");
    for (auto _ : state) Press("PgDown");
    state.SetLabel(form.SicNo->Text().toStdString());
    Press("Escape");
}
BENCHMARK(ShowNextEmployee)->Unit(benchmark::kMillisecond);

// Also calculates the day items and debts.
void FinishAndShowNextEmployee(benchmark::State& state) {
    Desktop().Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"GUNEBAGLIHES"_s, {});
    ShowNextEmployee(state);
}
BENCHMARK(FinishAndShowNextEmployee)->Unit(benchmark::kMillisecond);

void CalculateOnly(benchmark::State& state) {
    auto& form = Desktop().Open<TPuanBilForm>(24);
    const PayrollParameters parameters = MirMainForm->GetGlobalQueries().Parameters();
    for (auto _ : state) {
        puantaj_record month;
        CalculateBrut2Net(month, parameters, {.SicilNo = u"200000"_s});
        benchmark::DoNotOptimize(month);
    }
    form.Close();
}
BENCHMARK(CalculateOnly)->Unit(benchmark::kMillisecond);

}  // namespace
