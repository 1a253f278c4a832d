// Measures the calculation of employee months from gross to net. For comparison, the same rows are also read and summed
// by the database alone.

#include <benchmark/benchmark.h>

#include <QCoreApplication>

#include "framework/foundation/desktop_library.h"
#include "tests/support/large_company.h"
#include "module/common/unchanged_payroll.h"
#include "tests/support/payroll_month.h"
#include "tests/support/temporary_home.h"

namespace {

// Index 0 is employee 1001, from whom CreateCompany copies all the others.
QString Number(int employee) { return QString::number(1001 + employee); }

// Multiplies employee 1001 by copying his rows in four tables under new numbers. The inserts share
// one transaction, so they aren't committed one by one.
std::unique_ptr<PayrollMonth> CreateCompany(int employees, int earlierMonths) {
    auto month = std::make_unique<PayrollMonth>();
    SqlDriver& driver = month->Session.Database.Driver();
    driver.Begin();
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s}) {
        QStringList columns;
        const auto rows = driver.Execute(u"SELECT * FROM %1 WHERE SICILNO = '1001'"_s.arg(table));
        // Columns that the database numbers itself are left out, since copied values would
        // collide. SICILNO is left out because the insert supplies it as a parameter.
        for (const SqlColumn& column : rows->Columns())
            if (!column.autoIncrement && column.name != u"SICILNO") columns.append(column.name);
        const QString insert = u"INSERT INTO %1 (SICILNO, %2) SELECT ?, %2 FROM %1 WHERE SICILNO = '1001'"_s.arg(
            table, columns.join(u','));
        // Starts at 1 because 1001 already exists: 1000 employees take 999 inserts into each
        // table.
        for (int i = 1; i < employees; ++i) driver.Execute(insert, std::vector<Variant>{Number(i)});
    }
    driver.Commit();
    AddHistory(driver, earlierMonths);
    return month;
}

void SetCompanySizes(benchmark::internal::Benchmark* benchmark) {
    benchmark->ArgNames({"employees", "history"})
        ->Args({1000, 0})
        ->Args({1000, 36})
        ->Args({10000, 0})
        ->Args({10000, 36});
    // One iteration already passes over the whole company, so the library is told not to repeat it
    // until the time is stable.
    benchmark->Unit(benchmark::kMillisecond)->Iterations(1);
}

// A run over many employees reads the data that they share once; a window reads it each time.
void CalculateMonth(benchmark::State& state, bool asARun) {
    const int employees = int(state.range(0));
    const auto month = CreateCompany(employees, int(state.range(1)));
    // Opened once outside the timed loop, so both variants work with the same parameters and
    // neither pays for opening them.
    const PayrollParameters parameters = month->OpenParameters();
    for (auto _ : state) {
        // Created anew in each iteration, so that nothing kept by an earlier pass makes the next
        // one faster. Without a list of employees it keeps shared results but doesn't read rows in
        // blocks.
        std::optional<UnchangedPayroll> unchanged;
        if (asARun) unchanged.emplace();
        double total = 0;
        for (int i = 0; i < employees; ++i) {
            puantaj_record Pj;
            CalculateBrut2Net(Pj, parameters, {.SicilNo = Number(i)});
            total += Pj.net_ucret;
        }
        // Guards against a fast but meaningless result, when the calculation finds no wages at
        // all.
        if (total == 0) state.SkipWithError("nobody is paid");
        benchmark::DoNotOptimize(total);
    }
    // Counts employees rather than passes, so the rates for 1000 and 10000 employees can be
    // compared.
    state.SetItemsProcessed(state.iterations() * employees);
}
BENCHMARK_CAPTURE(CalculateMonth, AsARun, true)->Apply(SetCompanySizes);
BENCHMARK_CAPTURE(CalculateMonth, OneByOne, false)->Apply(SetCompanySizes);

// Goes through the employees one at a time like CalculateMonth, but without calculating, which
// shows how much of its time the reading alone may take.
void ReadTheSameRows(benchmark::State& state) {
    const int employees = int(state.range(0));
    const auto month = CreateCompany(employees, int(state.range(1)));
    for (auto _ : state)
        for (int i = 0; i < employees; ++i) ReadBareMonth(month->Session.Database.Driver(), Number(i));
    state.SetItemsProcessed(state.iterations() * employees);
}
BENCHMARK(ReadTheSameRows)->Apply(SetCompanySizes);

// One grouped statement covers the whole company, in contrast to the reading per employee above.
// The condition admits only January 2023, so a longer history adds rows to the table but not to
// the sums.
void SumTheMonthByEmployee(benchmark::State& state) {
    const auto month = CreateCompany(int(state.range(0)), int(state.range(1)));
    for (auto _ : state)
        month->Session.Database.Rows(
            u"SELECT SICILNO, SUM(TUTAR) FROM TBLPUANTAJ WHERE ISYERI='01' AND YIL=2023 AND AY=1 AND AYICI=0 GROUP BY SICILNO"_s);
}
BENCHMARK(SumTheMonthByEmployee)->Apply(SetCompanySizes);

// With the setting FARKISLEMISICILNOKONTROL, reading the lines of a difference joins the personnel file and the latest
// entry.
void JoinFileAndLatestEntry(benchmark::State& state) {
    const int employees = int(state.range(0));
    const auto month = CreateCompany(employees, 0);
    CompanyDatabase& database = month->Session.Database;
    // Replaces all entries by one for each personnel row, so that every employee has exactly one
    // latest entry.
    database.Driver().Execute(
        u"DELETE FROM TBLGIRCIK; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) SELECT ISYERI, SICILNO, GIRISTAR FROM TBLSICIL"_s);
    int employee = 0;
    for (auto _ : state) {
        // The first number is 1002, and the remainder leads back to 1001 after the last employee.
        // In 1000 iterations, a company of 1000 is read exactly once each, while one of 10000 is
        // read only up to 2001.
        const Variant number[] = {Number(++employee % employees)};
        // The inner select finds the latest entry of every employee, not just the one asked for,
        // so its work can grow with the company. The last condition on T.ISYERI drops employees
        // without an entry, although the join is an outer one. A missing OZLUK row still leaves a
        // row with an empty name.
        const QStringList rows = database.Rows(
            u"SELECT OZ.ADI FROM TBLSICIL S LEFT OUTER JOIN OZLUK OZ ON OZ.OZLUKID=S.OZLUKID LEFT OUTER JOIN "
            "(SELECT ISYERI, G.SICILNO FROM TBLGIRCIK G JOIN (SELECT SICILNO, MAX(GIRISTAR) SON FROM TBLGIRCIK GROUP "
            "BY "
            "SICILNO) M ON G.SICILNO=M.SICILNO AND G.GIRISTAR=M.SON) T ON T.SICILNO=S.SICILNO "
            "WHERE S.ISYERI='01' AND S.SICILNO=? AND T.ISYERI=S.ISYERI"_s,
            number);
        if (rows.size() != 1) state.SkipWithError("the employee is not found");
    }
}
BENCHMARK(JoinFileAndLatestEntry)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond)->Iterations(1000);

}  // namespace

int main(int argc, char** argv) {
    // Stands first so that it outlives the application and the library, which are destroyed before
    // it.
    const TemporaryHome home;
    const QCoreApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
