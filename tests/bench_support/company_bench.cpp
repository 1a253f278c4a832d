/*
 * Measures the payroll calculation of a whole company and the memory that work takes. The engine
 * benchmark fills a desktop with employees and fetches their numbers before the timed loop, so
 * neither is timed. The memory probe notes the present use, then resets the kernel's peak mark,
 * and later reports the difference, so it must be created just before the work.
 */
#include "tests/bench_support/company_bench.h"

#include <QFile>

#include "framework/data/sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "tests/support/payroll_desktop.h"

namespace {

double Megabytes(const char* kind) {
    QFile status(u"/proc/self/status"_s);
    if (!status.open(QIODevice::ReadOnly)) return 0;
    // Of "VmRSS: 2048 kB" the two cuts leave 2048, which gives 2 MB. A missing line gives 0.
    return QString::fromLatin1(status.readAll()).section(QLatin1StringView(kind), 1).section(u"kB"_s, 0, 0).toDouble() /
           1024;
}

}  // namespace

PeakOfMemory::PeakOfMemory() : before_(Megabytes("VmRSS:")) {
    QFile marks(u"/proc/self/clear_refs"_s);
    // Writing 5 sets VmHWM back to the present use. Without it, an earlier peak would be reported.
    if (marks.open(QIODevice::WriteOnly)) marks.write("5");
}

void PeakOfMemory::Report(benchmark::State& state) const {
    state.counters["peak_MB_more"] = Megabytes("VmHWM:") - before_;
}

void CompanySizes(benchmark::internal::Benchmark* each) {
    each->ArgName("employees")
        ->Arg(1'000)
        ->Arg(10'000)
        ->Iterations(1)
        ->MeasureProcessCPUTime()
        ->Unit(benchmark::kMillisecond);
}

void BareEngine(benchmark::State& state) { BareEngineWithHistory(state, 0); }

void BareEngineWithHistory(benchmark::State& state, int months) {
    PayrollDesktop desktop;
    desktop.Grow(int(state.range(0)), months);
    const CompanyMonth month = CompanyMonth::Current();
    const QStringList numbers = desktop.Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition()));
    const TBordroGlobalQueries queries(month);
    for (auto _ : state) {
        const UnchangedPayroll unchanged;
        puantaj_record Pj;
        for (const QString& number : numbers) CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = number});
    }
}
