// The month's e-declaration from the selection to its file, beside the engine's own time for the same employees.

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QTemporaryDir>

#include "framework/data/sql.h"
#include "framework/foundation/desktop_library.h"
#include "module/common/unchanged_payroll.h"
#include "module/sgk_online/premium/declaration_files.h"
#include "module/sgk_online/premium/declaration_xml.h"
#include "module/sgk_online/premium/premium_employees.h"
#include "module/sgk_online/premium/premium_run.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/temporary_home.h"

namespace {

void Declaration(benchmark::State& state, bool isXml) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    const QTemporaryDir folder;
    const PremiumOptions options{.month = CompanyMonth::Current(), .cumulates = true, .isXml = isXml};
    for (auto _ : state) {
        const CompanyDeclaration file = PremiumRun(options, PremiumSelectionSql(options)).Declare().at(0);
        isXml ? DeclarationXml(file.data).Save(folder.filePath(u"a.xml"_s))
              : WriteDeclarationText(file.data, folder.filePath(u"a.txt"_s));
        state.counters["declared"] = file.persons;
    }
}

void BareEngine(benchmark::State& state) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)));
    const CompanyMonth month = CompanyMonth::Current();
    QStringList numbers;
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition())))
        numbers.append(Text(row, u"SICILNO"));
    const TBordroGlobalQueries queries(month);
    for (auto _ : state) {
        const UnchangedPayroll unchanged;
        puantaj_record Pj;
        for (const QString& number : numbers) CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = number});
    }
}

void Sizes(benchmark::internal::Benchmark* each) {
    each->ArgName("employees")->Arg(1'000)->Arg(10'000)->Iterations(1)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(Declaration, Xml, true)->Apply(Sizes);
BENCHMARK_CAPTURE(Declaration, TextAndWithholdingRows, false)->Apply(Sizes);
BENCHMARK(BareEngine)->Apply(Sizes);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
