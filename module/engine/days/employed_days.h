#pragma once

#include "module/common/months.h"

// Days of a month with the weekly and public holidays among them.
struct MonthDays {
    int days = 0;
    int sundays = 0;
    int holidays = 0;
};

// Those on which he is employed. A whole month counts 30 days, also a February, and a month of 31 days unless the
// company keeps its own working days.
MonthDays CountEmployedDays(const EmployeeMonth& month);
// Among so many days from that one on.
int CountSundays(int days, TDateTime first);
