#pragma once

#include "module/common/months.h"

// The item's multiplier (CARPAN) decides whether a payroll line counts hours (S), days (G) or months (A). This function
// replaces U, the unit of the wage, by S for an hourly wage and by G for any other.
char WageMultiplier(char carpan, char wageKind);
// Returns one day in the unit of a payroll line: `dailyHours` for an item in hours, 1/30 for an item in months.
double ValueOfDay(char carpan, char wageKind, double dailyHours);
// The multiplier and the wage kind together decide whether a payroll line counts hours, days or months.
struct LineUnit {
    QString carpan;
    char wageKind = 'A';
};
// Converts a payroll line's value, for example from days to hours. Returns it unchanged if either unit isn't a time.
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
