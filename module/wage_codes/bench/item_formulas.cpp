// Employee-months whose lines follow from formulas: three each, beside the calculation that the formulas look at.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "framework/foundation/desktop_library.h"
#include "module/engine/brut2net_loader.h"
#include "module/wage_codes/script_manager.h"
#include "module/wage_codes/tests/wage_code_window.h"
#include "tests/support/payroll_month.h"
#include "tests/support/temporary_home.h"

namespace {

// Gives employee 1001 three formula lines first and copies his rows afterwards, so that the copies
// get the same lines without inserts of their own.
void CreateEmployees(SqlDriver& driver, int employees) {
    CreateTestCompany(driver, 2023, 1);
    for (int item = 1; item <= 3; ++item) {
        driver.Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, %1, 'YARDIM')"_s.arg(item));
        // With 30 days the formula gives 30 × 12.5 = 375; at 15 days or fewer it gives a hundredth
        // of Ucreti instead.
        driver.Execute(
            u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, SSK_GUN, TUTARSCRIPT) "
            u"SELECT "
            "ISYERI, HESAPKODU, YIL, AY, AYICI, 2, %1, 'X', 'H', 'x = SSKNormalGun<br>If x > 15 Then RESULT = x * 12.5 "
            "Else RESULT = Ucreti / 100' FROM TBLHESAPDET WHERE TIP = 1"_s.arg(item));
        driver.Execute(
            u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) SELECT ISYERI, SICILNO, YIL, AY, "
            "AYICI, 2, %1 FROM TBLPUANTAJ WHERE TIP = 1"_s.arg(item));
    }
    // TBLHESAPDET is not copied, because its formulas belong to an account code, which the copied
    // employees share.
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s}) {
        QStringList columns;
        const auto rows = driver.Execute(u"SELECT * FROM %1 WHERE SICILNO = '1001'"_s.arg(table));
        // An auto-increment column must get a new value in each copy, and SICILNO is supplied
        // separately below.
        for (const SqlColumn& column : rows->Columns())
            if (!column.autoIncrement && column.name != u"SICILNO") columns.append(column.name);
        // Counting starts at 1 because 1001 already exists: 1,000 employees means copies 1002 to
        // 2000, and 1 employee means none.
        for (int i = 1; i < employees; ++i)
            driver.Execute(u"INSERT INTO %1 (SICILNO, %2) SELECT '%3', %2 FROM %1 WHERE SICILNO = '1001'"_s.arg(
                table, columns.join(u','), QString::number(1001 + i)));
    }
}

// The company is built before the timed loop, so only the run over the employees is measured. The
// null query makes the manager select them itself.
void ThreeFormulasEach(benchmark::State& state) {
    const int employees = int(state.range(0));
    PayrollModuleAtWork module([=](SqlDriver& driver) { CreateEmployees(driver, employees); });
    for (auto _ : state)
        TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(nullptr, u"01"_s, 2023, 1, 0);
    state.SetItemsProcessed(state.iterations() * employees);
}
BENCHMARK(ThreeFormulasEach)->Arg(1000)->Unit(benchmark::kMillisecond)->Iterations(1);

void OneFormula(benchmark::State& state) {
    PayrollModuleAtWork module([](SqlDriver& driver) { CreateEmployees(driver, 1); });
    TXQuery item(nullptr);
    item.RecSQL(u"SELECT * FROM HESAPDET WHERE TIP = 2"_s);
    FormulaMonth month{.SicilNo = u"1001"_s, .Yil = 2023, .Ay = 1};
    month.Pj.ssk_norm_gun = 30;
    // The formula object is built anew in each pass, so its construction counts towards the time
    // as well as the evaluation.
    for (auto _ : state) benchmark::DoNotOptimize(TTutarScriptHesap(item, month).DoGetScriptValue());
}
BENCHMARK(OneFormula)->Unit(benchmark::kMicrosecond);

void TheSameInCpp(benchmark::State& state) {
    FormulaMonth month;
    month.Pj.ssk_norm_gun = 30;
    for (auto _ : state) {
        // Makes the compiler assume that the month may have changed, so it cannot work out the
        // result once and reuse it.
        benchmark::DoNotOptimize(month);
        const double x = month.Pj.ssk_norm_gun;
        benchmark::DoNotOptimize(x > 15 ? x * 12.5 : month.Inputs.mas.Ucreti / 100);
    }
}
BENCHMARK(TheSameInCpp);

}  // namespace

int main(int argc, char** argv) {
    // Locals are destroyed in reverse order, so the temporary home outlasts the application and
    // the desktop library.
    const TemporaryHome home;
    const QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
