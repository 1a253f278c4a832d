// Measures the month's e-declaration from selecting the employees to writing the file. The baseline is the payroll
// calculation alone for the same employees.

#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include "module/sgk_online/premium/declaration_files.h"
#include "module/sgk_online/premium/declaration_xml.h"
#include "module/sgk_online/premium/premium_employees.h"
#include "module/sgk_online/premium/premium_run.h"
#include "tests/bench_support/company_bench.h"
#include "tests/support/payroll_desktop.h"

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

BENCHMARK_CAPTURE(Declaration, Xml, true)->Apply(CompanySizes);
BENCHMARK_CAPTURE(Declaration, TextAndWithholdingRows, false)->Apply(CompanySizes);
BENCHMARK(BareEngine)->Apply(CompanySizes);

}  // namespace
