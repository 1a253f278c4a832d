// Measures a month in which three lines of each employee follow from formulas, compared with the least that the
// database must do for that: read each employee's inputs and write his three lines.

#include <benchmark/benchmark.h>

#include "framework/data/conn_transactions.h"
#include "module/wagecodes/script_manager.h"
#include "tests/support/payroll_desktop.h"
#include "module/wagecodes/wage_code_items.h"
#include "tests/support/large_company.h"

namespace {

constexpr int EmployeeCount = 10000;
constexpr int FormulaCount = 3;

// Every number used here has six digits, from 100001 for employee 0 to 110000 for employee 9999.
// Comparing them as text therefore orders them as numbers, which the copying in CreateEmployees
// needs.
QString Number(int employee) { return QString::number(100001 + employee); }

void CreateEmployees(SqlDriver& driver, int employees) {
    CreateTestCompany(driver, 2023, 1);
    for (int item = 1; item <= FormulaCount; ++item) {
        driver.Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, %1, 'YARDIM')"_s.arg(item));
        // With 30 insured days, x is above 15 and the formula gives 30 * 12.5 = 375, the amount
        // that the benchmarks check for each line.
        CopyRows(
            driver, u"TBLHESAPDET"_s, u"TIP,SIRA_NO,CARPAN,SSK_GUN,TUTARSCRIPT"_s,
            u"2, %1, 'X', 'H', 'x = SSKNormalGun<br>If x > 15 Then RESULT = x * 12.5 Else RESULT = Ucreti / 100'"_s.arg(
                item),
            u"TIP = 1"_s);
        // The lines start with the amount 0, so the check of the total fails if a run leaves them
        // uncalculated. They are added before the employees are multiplied, so that each copy has
        // them.
        CopyRows(driver, u"TBLPUANTAJ"_s, u"TIP,SIRA_NO,DEGER,TUTAR"_s, u"2, %1, 0, 0"_s.arg(item), u"TIP = 1"_s);
    }
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s}) {
        driver.Execute(u"UPDATE %1 SET SICILNO = '%2'"_s.arg(table, Number(0)));
        // Each pass copies as many employees as there are, but no more than are still needed. For
        // 10000, the passes reach 8192; the last one copies only 1808, numbers 100001 to 101808,
        // and adds 8192 to get 108193 to 110000. With one employee nothing is copied.
        for (int have = 1; have < employees; have *= 2)
            CopyRows(driver, table, u"SICILNO"_s, u"CAST(CAST(SICILNO AS INT) + %1 AS VARCHAR(15))"_s.arg(have),
                     u"SICILNO < '%1'"_s.arg(Number(std::min(have, employees - have))));
    }
}

class LargeCompany : public PayrollDesktop {
public:
    explicit LargeCompany(int employees, int earlierMonths = 0)
        : PayrollDesktop([=](SqlDriver& driver) {
              CreateEmployees(driver, employees);
              AddHistory(driver, earlierMonths);
          }) {}

    // A faster run that pays something else is no improvement, so the amounts are checked.
    void CheckAmounts(benchmark::State& state, const QString& lines, double each) {
        const double sum = Company.Database.Value(u"SELECT SUM(TUTAR) FROM "_s + lines).ToDouble();
        // The expected amount is per employee, not per line. The totals are whole numbers small
        // enough for a double to hold exactly, so they can be compared without a tolerance.
        if (sum != each * double(state.range(0))) state.SkipWithError("the amounts are wrong");
        state.SetItemsProcessed(state.iterations() * state.range(0));
    }
};

void ForOneCompanySize(benchmark::internal::Benchmark* benchmark) {
    // One iteration, because the measured work changes the database and a second pass would start
    // from lines already calculated.
    benchmark->Arg(EmployeeCount)->Unit(benchmark::kMillisecond)->Iterations(1);
}

void WithAndWithoutHistory(benchmark::internal::Benchmark* benchmark) {
    // The second argument is the number of earlier months, which the benchmarks read as range(1).
    // Comparing 0 with 36 shows what old rows cost.
    benchmark->Args({EmployeeCount, 0})->Args({EmployeeCount, 36})->Unit(benchmark::kMillisecond)->Iterations(1);
}

void RunThreeFormulasPerEmployee(benchmark::State& state) {
    // The company is built before the timed loop, so its creation is not measured.
    LargeCompany company(int(state.range(0)), int(state.range(1)));
    for (auto _ : state)
        TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(nullptr, u"01"_s, 2023, 1, 0);
    // Earlier months lie before January 2023 and so in other years; the filter on YIL keeps them
    // out of the total. Three lines of 375 make 1125 for each employee.
    company.CheckAmounts(state, u"TBLPUANTAJ WHERE YIL = 2023 AND TIP = 2"_s, FormulaCount * 375);
}
BENCHMARK(RunThreeFormulasPerEmployee)->Apply(WithAndWithoutHistory);

// The lower bound for the formulas: it writes the same 375 to the same lines without running a
// script. All employees share one transaction, so there is a single commit, and it is inside the
// measured time.
void ReadAndWriteTheSameRows(benchmark::State& state) {
    LargeCompany company(int(state.range(0)), int(state.range(1)));
    SqlDriver& driver = company.Driver();
    const QString update =
        u"UPDATE TBLPUANTAJ SET TUTAR = ? WHERE ISYERI = '01' AND SICILNO = ? AND YIL = 2023 AND AY = 1 AND AYICI = 0 "
        "AND TIP = 2 AND SIRA_NO = ?"_s;
    for (auto _ : state) {
        driver.Begin();
        for (int i = 0; i < state.range(0); ++i) {
            ReadBareMonth(driver, Number(i));
            for (int item = 1; item <= FormulaCount; ++item)
                driver.Execute(update, std::vector<Variant>{30 * 12.5, Number(i), item});
        }
        driver.Commit();
    }
    company.CheckAmounts(state, u"TBLPUANTAJ WHERE YIL = 2023 AND TIP = 2"_s, FormulaCount * 375);
}
BENCHMARK(ReadAndWriteTheSameRows)->Apply(WithAndWithoutHistory);

// Calculates the line of a changed item for every employee.
void ApplyChangedItem(benchmark::State& state) {
    LargeCompany company(int(state.range(0)));
    // The item is changed and both queries are opened before the loop, so that only the
    // recalculation and its commit are timed.
    company.Change(u"UPDATE TBLHESAPDET SET ISCI = 2 WHERE TIP = 1"_s);
    TXQuery item(nullptr), code(nullptr);
    item.RecSQL(u"SELECT * FROM HESAPDET WHERE TIP = 1"_s);
    code.RecSQL(u"SELECT * FROM HESAP"_s);
    for (auto _ : state) {
        ConnTransaction transaction;
        ApplyItemToLines(item, code, *MirMainForm->xqPerGenel, {}, [](const QString&) {});
        transaction.Commit();
    }
    company.CheckAmounts(state, u"TBLPUANTAJ WHERE TIP = 1"_s, 60000);
}
BENCHMARK(ApplyChangedItem)->Apply(ForOneCompanySize);

void CalculateDifferenceAfterRaise(benchmark::State& state) {
    LargeCompany company(int(state.range(0)));
    // Only the wage is raised; the lines of the month stay as they were, and the run has to find
    // the 3000 that each employee is now short.
    company.Change(u"UPDATE TBLSICILAY SET UCRETI = 33000"_s);
    // The month whose difference is calculated is also the current month, January 2023.
    const DifferenceRun run = {.FarkYil = 2023, .FarkAy = 1, .SimdikiYil = 2023, .SimdikiAy = 1};
    for (auto _ : state) {
        ConnTransaction transaction;
        RebuildDifferenceLines(run, [](int) {});
        transaction.Commit();
    }
    company.CheckAmounts(state, u"TBLFPUANTAJ"_s, 3000);
}
BENCHMARK(CalculateDifferenceAfterRaise)->Apply(ForOneCompanySize);

// Measures one formula without writing anything, so the library may choose the number of
// iterations. DoGetScriptValue creates a new script with its objects on each call, and that cost
// is included.
void RunOneFormula(benchmark::State& state) {
    LargeCompany company(1);
    TXQuery item(nullptr);
    item.RecSQL(u"SELECT * FROM HESAPDET WHERE TIP = 2"_s);
    // Sirket stays null, so the formula takes the company's row from the data module that the test
    // company provides.
    FormulaMonth month{.SicilNo = Number(0), .Yil = 2023, .Ay = 1};
    month.Pj.ssk_norm_gun = 30;
    for (auto _ : state) benchmark::DoNotOptimize(TTutarScriptHesap(item, month).DoGetScriptValue());
}
BENCHMARK(RunOneFormula)->Unit(benchmark::kMicrosecond);

void CalculateSameAmountInCpp(benchmark::State& state) {
    FormulaMonth month;
    month.Pj.ssk_norm_gun = 30;
    for (auto _ : state) {
        // Makes the compiler assume that the month may have changed. Without it, the days would be
        // a known 30 and the whole calculation could shrink to the constant 375.
        benchmark::DoNotOptimize(month);
        const double x = month.Pj.ssk_norm_gun;
        benchmark::DoNotOptimize(x > 15 ? x * 12.5 : month.Inputs.mas.Ucreti / 100);
    }
}
BENCHMARK(CalculateSameAmountInCpp);

}  // namespace
