#pragma once

#include "platform/runtime/date_time.h"

// Use these functions instead of the system's clock, so that a test can choose the day.
TDateTime Now();
TDateTime Today();

// While an object of this class exists, Now() returns the given moment. For tests.
class FrozenClock {
public:
    explicit FrozenClock(TDateTime moment);
    ~FrozenClock();
    FrozenClock(const FrozenClock&) = delete;
    FrozenClock& operator=(const FrozenClock&) = delete;

private:
    double previousMoment_;
};
