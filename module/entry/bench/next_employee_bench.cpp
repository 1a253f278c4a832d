// From PageDown to the next employee's calculated month on the screen, in a company of 10,000; beside the calculation
// alone.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "framework/controls/key_edit.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/desktop_library.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/entry/puan_bil_form.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr int Employees = 10'000;

// Copies of employee 1001 with all that he has.
void AddEmployees(CompanyDatabase& database) {
    SqlDriver& driver = database.Driver();
    driver.Begin();
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s}) {
        TXQuery columns(nullptr);
        columns.RecSQL(u"SELECT * FROM "_s + table);
        QStringList names;
        for (const TField* field : columns.Fields()) names.append(field->FieldName);
        const QString values = QString(names.join(u',')).replace(u",SICILNO,"_s, u",?,"_s);
        const QString copy = u"INSERT INTO %1 (%2) SELECT %3 FROM %1 WHERE ISYERI='01' AND SICILNO='1001'"_s.arg(
            table, names.join(u','), values);
        for (int i = 0; i < Employees; ++i) driver.Execute(copy, std::vector<Variant>{QString::number(200'000 + i)});
    }
    driver.Commit();
}

PayrollDesktop& Desktop() {
    static auto* desktop = [] {
        auto* made = new PayrollDesktop(CreateSampleCompany);  // lives as long as the program
        AddEmployees(made->Company.Database);
        return made;
    }();
    return *desktop;
}

void NextEmployee(benchmark::State& state) {
    auto& form = Desktop().Open<TPuanBilForm>(24);
    Type(u"200000"_s);
    Press("Tab");
    for (auto _ : state) Press("PgDown");
    state.SetLabel(form.SicNo->Text().toStdString());
    Press("Escape");
}
BENCHMARK(NextEmployee)->Unit(benchmark::kMillisecond);

void CalculationAlone(benchmark::State& state) {
    auto& form = Desktop().Open<TPuanBilForm>(24);
    const PayrollParameters parameters = MirMainForm->GetGlobalQueries().Parameters();
    for (auto _ : state) {
        puantaj_record month;
        CalculateBrut2Net(month, parameters, {.SicilNo = u"200000"_s});
        benchmark::DoNotOptimize(month);
    }
    form.Close();
}
BENCHMARK(CalculationAlone)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
