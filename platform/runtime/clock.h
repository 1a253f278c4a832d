#pragma once

#include "platform/runtime/date_time.h"

// All code asks here for the time, so that a test can choose the day.
TDateTime Now();
TDateTime Today();

// While one exists the clock stands still at the given moment. For tests.
class FrozenClock {
public:
    explicit FrozenClock(TDateTime moment);
    ~FrozenClock();
    FrozenClock(const FrozenClock&) = delete;
    FrozenClock& operator=(const FrozenClock&) = delete;

private:
    double previousMoment_;
};
