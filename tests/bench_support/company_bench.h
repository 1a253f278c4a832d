#pragma once

#include <benchmark/benchmark.h>

// Once with 1,000 employees and once with 10,000. The CPU time is that of all threads: reports run in a worker.
void CompanySizes(benchmark::internal::Benchmark* each);

// The baseline of a program that calculates everybody: the engine's own time for the current month.
void BareEngine(benchmark::State& state);
void BareEngineWithHistory(benchmark::State& state, int months);

// The most that the process holds from now on, beyond what it holds now. 0 where the system doesn't tell.
class PeakOfMemory {
public:
    PeakOfMemory();
    void Report(benchmark::State& state) const;

private:
    double before_;
};
