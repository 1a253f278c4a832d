#pragma once

#include <benchmark/benchmark.h>

// Runs a benchmark once with 1,000 employees and once with 10,000. The CPU time is that of all threads, since reports
// run in a worker thread.
void CompanySizes(benchmark::internal::Benchmark* each);

// The baseline for programs that calculate all employees: the engine's own time for the current month.
void BareEngine(benchmark::State& state);
void BareEngineWithHistory(benchmark::State& state, int months);

// The highest memory use of the process from now on, beyond its present use. It is 0 where the system doesn't report
// it.
class PeakOfMemory {
public:
    PeakOfMemory();
    void Report(benchmark::State& state) const;

private:
    double before_;
};
