#pragma once

#include "module/common/months.h"

// The item's multiplier (CARPAN) decides whether a payroll line counts hours (S), days (G) or months (A). This function
// replaces U, the unit of the wage, by S for an hourly wage and by G for any other.
char WageMultiplier(char carpan, char wageKind);
// Returns one day in the unit of a payroll line, such as `dailyHours` for an item in hours. An item without a unit of
// its own has the unit of the wage.
double ValueOfDay(char carpan, char wageKind, double dailyHours);
// Converts a line's value to the unit of another multiplier or wage kind, such as days to hours. The value stays the
// same if one of the two multipliers doesn't pay by time.
struct LineUnit {
    QString carpan;
    char wageKind = 'A';
};
double ConvertValue(double value, const LineUnit& before, const LineUnit& now, double dailyHours);

// How SumLineDays converts the values of earnings and allowances to days.
struct LineDayRule {
    char wageKind = 'A';
    double dailyHours = 0;
    bool leaveOnly = false;  // counts only leave; otherwise all items that count premium days
    bool ofAllParts = false;
    double daysOfMonthItem = 30;
};

double SumLineDays(const EmployeeMonth& month, const LineDayRule& rule);
