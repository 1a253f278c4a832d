// Gross wages of agreed nets, beside a search that only knows whether the engine paid too much or too little, and
// beside the engine alone.

#include <benchmark/benchmark.h>

#include <QCoreApplication>
#include <cmath>

#include "framework/foundation/desktop_library.h"
#include "platform/runtime/rounding.h"
#include "tests/support/net_to_gross.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr double Step = 1373.37;
double NextNet(double net) { return net + Step > 500000 ? 8506.80 : RoundHalfAway(net + Step, 2); }

void Search(benchmark::State& state) {
    PayrollMonth month;
    NetToGross wages(month);
    double net = 8506.80;
    double runs = 0;
    for (auto _ : state) {
        runs += wages.Find(net).Calculations;
        net = NextNet(net);
    }
    state.counters["runs"] = benchmark::Counter(runs, benchmark::Counter::kAvgIterations);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Search)->Unit(benchmark::kMicrosecond);

// Steps of a power of ten, each a tenth of the one before once the net is passed.
void StepByStep(benchmark::State& state) {
    PayrollMonth month;
    NetToGross wages(month);
    double net = 8506.80;
    double runs = 0;
    double others = 0;
    for (auto _ : state) {
        double gross = RoundHalfAway(net / 0.7, 2);
        double difference = wages.NetOf(gross) - net;
        ++runs;
        double step = std::pow(10, std::floor(std::log10(std::max(std::fabs(difference), 1.0))));
        while (std::fabs(difference) > 0.004 && step > 0.009) {
            const bool below = difference < 0;
            while (std::fabs(difference) > 0.004 && (difference < 0) == below) {
                gross += below ? step : -step;
                difference = wages.NetOf(gross) - net;
                ++runs;
            }
            step /= 10;
        }
        state.PauseTiming();
        others += std::fabs(wages.Find(net).Brut - gross) > 0.004;
        net = NextNet(net);
        state.ResumeTiming();
    }
    state.counters["runs"] = benchmark::Counter(runs, benchmark::Counter::kAvgIterations);
    state.counters["other results"] = benchmark::Counter(others, benchmark::Counter::kAvgIterations);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(StepByStep)->Unit(benchmark::kMicrosecond);

void OneCalculation(benchmark::State& state) {
    PayrollMonth month;
    NetToGross wages(month);
    for (auto _ : state) benchmark::DoNotOptimize(wages.NetOf(30000));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(OneCalculation)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    const QCoreApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
