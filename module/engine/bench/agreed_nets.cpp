// Measures the search for the gross wage of an agreed net wage and, for comparison, a single calculation.

#include <benchmark/benchmark.h>

#include <QCoreApplication>

#include "framework/foundation/desktop_library.h"
#include "platform/runtime/rounding.h"
#include "tests/support/net_to_gross.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr double Step = 1373.37;
// Gives each search another net wage: 358 different ones from 8506.80 upwards, then the same
// again. Rounding to cents keeps binary remainders from adding up over the steps.
double NextNet(double net) { return net + Step > 500000 ? 8506.80 : RoundHalfAway(net + Step, 2); }

void SearchGrossWage(benchmark::State& state) {
    // The month and the search object are created before the loop, so their setup isn't timed.
    PayrollMonth month;
    NetToGross wages(month);
    double net = 8506.80;
    double runs = 0;
    for (auto _ : state) {
        runs += wages.Find(net).Calculations;
        net = NextNet(net);
    }
    // kAvgIterations divides the sum by the iterations, which shows how many calculations one
    // search needs on average.
    state.counters["runs"] = benchmark::Counter(runs, benchmark::Counter::kAvgIterations);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(SearchGrossWage)->Unit(benchmark::kMicrosecond);

void OneCalculation(benchmark::State& state) {
    PayrollMonth month;
    NetToGross wages(month);
    // DoNotOptimize keeps the compiler from dropping a result that nobody uses.
    for (auto _ : state) benchmark::DoNotOptimize(wages.NetOf(30000));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(OneCalculation)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int argc, char** argv) {
    // Created first and therefore destroyed last, after the library and the application.
    const TemporaryHome home;
    const QCoreApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
