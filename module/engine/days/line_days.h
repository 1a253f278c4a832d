#pragma once

#include "module/common/months.h"

// How the values of an employee's earnings and allowances are read as days.
struct LineDayRule {
    bool isHourly = false;  // items that go by the wage hold hours then
    double dailyHours = 0;
    bool leaveOnly = false;  // else all items that bring premium days
    bool ofAllParts = false;
    double daysOfMonthItem = 30;
};

double SumLineDays(const EmployeeMonth& month, const LineDayRule& rule);
