/*
 * Measures how fast RoundHalfAway rounds to two decimals, for random amounts and for half cents,
 * with std::round as the yardstick. The amounts are made before the timed loop starts.
 */
#include "platform/runtime/rounding.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <random>
#include <vector>

namespace {

// Random amounts of the payroll's usual size.
std::vector<double> RandomAmounts() {
    // The fixed seed gives the same amounts in each run, so that results can be compared.
    std::mt19937 random(1);
    std::vector<double> amounts(4096);
    for (double& amount : amounts) amount = std::uniform_real_distribution(0.0, 100000.0)(random);
    return amounts;
}

// Amounts that end in a half cent, where only the decimal text decides.
std::vector<double> AmountsWithHalfCent() {
    std::vector<double> amounts = RandomAmounts();
    // For example 1234.567 is cut to 1234.56 and becomes 1234.565.
    for (double& amount : amounts) amount = std::floor(amount * 100) / 100 + 0.005;
    return amounts;
}

template <class Round>
void Run(benchmark::State& state, const std::vector<double>& amounts, Round round) {
    for (auto _ : state)
        for (const double amount : amounts) benchmark::DoNotOptimize(round(amount));
    // Counts single amounts, 4096 for each iteration.
    state.SetItemsProcessed(state.iterations() * int64_t(amounts.size()));
}

void RoundWithStandardLibrary(benchmark::State& state) {
    Run(state, RandomAmounts(), [](double amount) { return std::round(amount * 100) / 100; });
}
void RoundAmounts(benchmark::State& state) {
    Run(state, RandomAmounts(), [](double amount) { return RoundHalfAway(amount, 2); });
}
void RoundHalves(benchmark::State& state) {
    Run(state, AmountsWithHalfCent(), [](double amount) { return RoundHalfAway(amount, 2); });
}

}  // namespace

BENCHMARK(RoundWithStandardLibrary);
BENCHMARK(RoundAmounts);
BENCHMARK(RoundHalves);

BENCHMARK_MAIN();
