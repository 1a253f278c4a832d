#pragma once

#include "module/common/months.h"

// How SumLineDays converts the values of earnings and allowances to days.
struct LineDayRule {
    bool isHourly = false;  // the wage is hourly, so items with the multiplier U have hours
    double dailyHours = 0;
    bool leaveOnly = false;  // counts only leave; otherwise all items that count premium days
    bool ofAllParts = false;
    double daysOfMonthItem = 30;
};

double SumLineDays(const EmployeeMonth& month, const LineDayRule& rule);
