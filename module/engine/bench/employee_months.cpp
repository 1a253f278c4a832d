// Employee-months from gross to net, beside reading the same rows and writing the same totals with the engine below
// the queries alone.

#include <benchmark/benchmark.h>

#include <QCoreApplication>

#include "framework/foundation/desktop_library.h"
#include "tests/support/payroll_month.h"
#include "tests/support/temporary_home.h"

namespace {

QString Number(int employee) { return QString::number(1001 + employee); }

std::unique_ptr<PayrollMonth> Company(int employees) {
    auto month = std::make_unique<PayrollMonth>();
    SqlDriver& driver = month->Session.Database.Driver();
    driver.Begin();
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s}) {
        QStringList columns;
        const auto rows = driver.Execute(u"SELECT * FROM %1 WHERE SICILNO = '1001'"_s.arg(table));
        for (const SqlColumn& column : rows->Columns())
            if (!column.autoIncrement && column.name != u"SICILNO") columns.append(column.name);
        const QString insert = u"INSERT INTO %1 (SICILNO, %2) SELECT ?, %2 FROM %1 WHERE SICILNO = '1001'"_s.arg(
            table, columns.join(u','));
        for (int i = 1; i < employees; ++i) driver.Execute(insert, std::vector<Variant>{Number(i)});
    }
    driver.Commit();
    return month;
}

void CalculateMonth(benchmark::State& state) {
    const int employees = int(state.range(0));
    const auto month = Company(employees);
    const PayrollParameters parameters = month->OpenParameters();
    for (auto _ : state) {
        double total = 0;
        for (int i = 0; i < employees; ++i) {
            puantaj_record Pj;
            CalculateBrut2Net(Pj, parameters, {.SicilNo = Number(i)});
            total += Pj.net_ucret;
        }
        if (total == 0) state.SkipWithError("nobody is paid");
        benchmark::DoNotOptimize(total);
    }
    state.SetItemsProcessed(state.iterations() * employees);
}
BENCHMARK(CalculateMonth)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(1);

void ReadTheSameRows(benchmark::State& state) {
    const int employees = int(state.range(0));
    const auto month = Company(employees);
    const PayrollParameters parameters = month->OpenParameters();
    SqlDriver& driver = month->Session.Database.Driver();
    for (auto _ : state) {
        double total = 0;
        for (int i = 0; i < employees; ++i) {
            const auto rows = driver.Execute(BuildBrut2NetLinesSQL(*parameters.Sirket, {.SicilNo = Number(i)}));
            while (rows->Next())
                for (int column = 0; column < int(rows->Columns().size()); ++column)
                    total += rows->Value(column).IsNothing();
        }
        benchmark::DoNotOptimize(total);
    }
    state.SetItemsProcessed(state.iterations() * employees);
}
BENCHMARK(ReadTheSameRows)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    const QCoreApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
