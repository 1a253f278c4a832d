#pragma once

#include "platform/runtime/date_time.h"

// Payroll counts time in its own ways: years of 365 or 360 days, months of 30. The distance of two dates is 0 unless
// both are set (from 1900 on) and in order.
int Days365Between(TDateTime first, TDateTime last);
int MonthsBetween(TDateTime first, TDateTime last);
int ServiceMonthsInclusive(TDateTime first, TDateTime last);
int Days360Between(TDateTime first, TDateTime last);

// A year and month as one number that can be compared and subtracted.
constexpr int PeriodNumber(int year, int month) { return year * 12 + month; }
// Whether an entry or exit date is filled in.
bool IsDateSet(TDateTime date);
bool IsInMonth(TDateTime date, int year, int month);
TDateTime FirstDayOfMonth(int year, int month);
TDateTime LastDayOfMonth(int year, int month);

constexpr double PercentToFactor(double value) { return value / 100; }
constexpr double ZeroIfNegative(double value) { return value < 0 ? 0 : value; }
constexpr bool IsPositive(double value) { return value > 0; }
constexpr bool IsZero(double value) { return value == 0; }
constexpr bool IsNonZero(double value) { return value != 0; }

// Limits an amount to the part of the ceiling that belongs to `partDays` out of `totalDays`.
constexpr double CeilShare(double amount, double ceiling, double partDays, double totalDays) {
    if (totalDays == 0) return 0;
    const double share = ceiling / totalDays * partDays;
    return amount <= share ? amount : share;
}

// A thirtieth of a monthly amount, rounded to the cent; half a cent is rounded up.
double DailyAmount(double monthly);

inline TDateTime EncodeLastDayOfMonth(int year, int month) { return EncodeDate(year, month, DaysInMonth(year, month)); }

double TruncateToDigits(int digits, double value);

inline double MinAmount(double a, double b) { return b < a ? b : a; }
