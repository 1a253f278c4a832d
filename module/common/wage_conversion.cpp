/*
 * Converts wages between monthly, daily and hourly amounts and rounds amounts to whole numbers.
 * The To… functions only reorder arguments and catch an empty kind or zero hours, then pass on to
 * the WageTo… functions. These share two helpers that bring the hours to a day or a month.
 */
#include "module/common/wage_conversion.h"

#include <cmath>

#include "platform/runtime/rounding.h"

namespace {

bool AreMonthlyHours(double hours) { return hours > 24; }

// With 30 days, 225 hours count as a month's and give 7.5 a day; exactly 24 still count as a
// day's.
double HoursOfDay(double hours, double days) { return AreMonthlyHours(hours) ? Divide(hours, days) : hours; }
double HoursOfMonth(double hours, double days) { return AreMonthlyHours(hours) ? hours : hours * days; }

// Shifting by half before rounding picks the direction. With tolerance 0.041, 12.041 becomes
// 11.541 and gives 12, while 12.042 becomes 12.542 and gives 13. The sign is put back last, so
// -12.042 gives -13.
void RoundWhole(double& amount, double tolerance) {
    if (amount == 0) return;
    const double rounded = std::fabs(RoundHalfAway(amount, 3));
    // The subtraction leaves a binary remainder that could push 0.041 past the tolerance, hence
    // the second rounding.
    const double fraction = RoundHalfAway(rounded - std::trunc(rounded), 3);
    const double magnitude = std::fabs(amount) + (fraction <= tolerance ? -0.5 : 0.5);
    const double whole = RoundHalfAway(magnitude, 0);
    amount = amount < 0 ? -whole : whole;
}

}  // namespace

double WageToMonthly(char kind, double wage, double days, double hours) {
    switch (kind) {
        case 'A': return wage;
        case 'G': return wage * days;
        case 'S': return wage * HoursOfMonth(hours, days);
        default: return 0;
    }
}

double WageToDaily(char kind, double wage, double days, double hours) {
    switch (kind) {
        case 'A': return Divide(wage, days);
        case 'G': return wage;
        case 'S': return wage * HoursOfDay(hours, days);
        default: return 0;
    }
}

double WageToHourly(char kind, double wage, double days, double hours) {
    switch (kind) {
        case 'A': return Divide(wage, HoursOfMonth(hours, days));
        case 'G': return Divide(wage, HoursOfDay(hours, days));
        case 'S': return wage;
        default: return 0;
    }
}

double ToDailyWage(QStringView kind, double wage, double hours, double days) {
    // An empty kind counts as monthly.
    return WageToDaily(kind.isEmpty() ? 'A' : kind.front().toLatin1(), wage, days, hours);
}

double ToMonthlyWage(char kind, double wage, double hours, double days) {
    return WageToMonthly(kind, wage, days, hours);
}

double ToHourlyWage(char kind, double wage, double hours, double days) {
    return hours == 0 && kind != 'S' ? 0 : WageToHourly(kind, wage, days, hours);
}

// Monthly hours are spread over a fixed 30 days here, whatever the month.
double DailyToHourlyAmount(double value, double hours) { return hours == 0 ? 0 : value / HoursOfDay(hours, 30); }
double HourlyToDailyAmount(double value, double hours) { return value * HoursOfDay(hours, 30); }

void RoundUpWhole(double& amount) { RoundWhole(amount, 0.041); }
void RoundDownWhole(double& amount) { RoundWhole(amount, 0.959); }
