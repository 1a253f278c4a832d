// Measures functions that are called very often, each beside the bare operation that it builds on.

#include <benchmark/benchmark.h>

#include <QApplication>
#include <cmath>
#include <random>

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"

namespace {

// Amounts with many decimals, as multiplications and divisions of a payroll give them.
const std::vector<double>& RandomAmounts() {
    static const std::vector<double> amounts = [] {
        std::mt19937 random(2023);
        std::uniform_real_distribution<double> amount(0, 100000);
        std::vector<double> all(1'000'000);
        for (double& one : all) one = amount(random) * 7 / 30;
        return all;
    }();
    return amounts;
}

void ReadThreadVariable(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(*const_cast<TBasisClass* volatile*>(&ThreadSession));
}
void ReadSessionProperty(benchmark::State& state) {
    const auto session = CreateSession(npMirvalen);
    for (auto _ : state) benchmark::DoNotOptimize(Session().DataBaseType());
}

void StdRoundMillion(benchmark::State& state) {
    for (auto _ : state)
        for (const double amount : RandomAmounts()) benchmark::DoNotOptimize(std::round(amount * 100) / 100);
}
void RoundDecimalMillion(benchmark::State& state) {
    for (auto _ : state)
        for (const double amount : RandomAmounts()) benchmark::DoNotOptimize(RoundDecimal(amount, 2));
}

void CopyText(benchmark::State& state) {
    const QString name = u"AYŞE ŞİRİN GÜĞÜM"_s;
    for (auto _ : state) benchmark::DoNotOptimize(u'\'' + name + u'\'');
}
void QuoteText(benchmark::State& state) {
    const QString name = u"AYŞE ŞİRİN GÜĞÜM"_s;
    for (auto _ : state) benchmark::DoNotOptimize(QuotedSQLStr(name));
}
void WriteDate(benchmark::State& state) {
    const auto session = CreateSession(npMirvalen);
    for (auto _ : state) benchmark::DoNotOptimize(DateToSQL(false, 45050));
}
void WriteAmount(benchmark::State& state) {
    const auto session = CreateSession(npMirvalen);
    for (auto _ : state) benchmark::DoNotOptimize(FloatToDisplayStr(8506.8));
}
void FindText(benchmark::State& state) {
    const auto session = CreateSession(npMirvalen);
    for (auto _ : state) benchmark::DoNotOptimize(GetTextById(-158));
}

void CheckIsTracing(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(IsTracing());
}

BENCHMARK(ReadThreadVariable);
BENCHMARK(ReadSessionProperty);
BENCHMARK(StdRoundMillion)->Unit(benchmark::kMillisecond);
BENCHMARK(RoundDecimalMillion)->Unit(benchmark::kMillisecond);
BENCHMARK(CopyText);
BENCHMARK(QuoteText);
BENCHMARK(WriteDate);
BENCHMARK(WriteAmount);
BENCHMARK(FindText);
BENCHMARK(CheckIsTracing);

}  // namespace

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
