#pragma once

#include "module/common/months.h"

// Days of a month with the weekly and public holidays among them.
struct MonthDays {
    int days = 0;
    int sundays = 0;
    int holidays = 0;
};

// Counts the days on which the employee is employed. A whole month counts 30 days, also in February. Only where the
// company keeps its own working days does a month of 31 days count 31.
MonthDays CountEmployedDays(const EmployeeMonth& month);
// Counts the Sundays among `days` days that begin with `first`.
int CountSundays(int days, TDateTime first);
