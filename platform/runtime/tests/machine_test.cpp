/*
 * Checks that the machine's names, memory figures and clocks are plausible on whatever system runs
 * the tests.
 */
#include "platform/runtime/machine.h"

#include <gtest/gtest.h>

#include <vector>

TEST(Machine, ReportsUserAndMemory) {
    EXPECT_FALSE(ComputerName().isEmpty());
    EXPECT_FALSE(LoginName().isEmpty());

    constexpr size_t size = 64 * 1024 * 1024;
    const qint64 allocated = AllocatedMemory();
    // Writing every byte makes the system back the block with real pages.
    const std::vector<char> block(size, 'x');
    EXPECT_GE(ProcessMemory(), qint64(size));
    if (allocated == 0) GTEST_SKIP() << "A sanitizer has taken the place of the system's heap";
    EXPECT_GE(AllocatedMemory() - allocated, qint64(size));
}

TEST(Machine, BothCountersShareOneStart) {
    const qint64 ticks = TickCount();
    const qint64 counter = PerformanceCounter();
    // The ticks were read first, so the later counter, scaled from nanoseconds to milliseconds,
    // can't be behind them.
    EXPECT_GE(counter / 1'000'000, ticks);
    EXPECT_GE(PerformanceCounter(), counter);
}
