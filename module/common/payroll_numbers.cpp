/*
 * Counts the time between dates and rounds amounts by the payroll's own conventions. The counts of
 * 365-day years and of months share one split into years, months and days, whereas the 360-day
 * count subtracts two day numbers.
 */
#include "module/common/payroll_numbers.h"

#include <cmath>
#include <utility>

#include "platform/runtime/rounding.h"

namespace {

const TDateTime FirstRealDate = 2;  // 1 January 1900

bool AreInOrder(TDateTime first, TDateTime last) {
    return first >= FirstRealDate && last >= FirstRealDate && first <= last;
}

// Years, months and days from one date to another, with months of 30 days.
DateParts Distance(TDateTime first, TDateTime last) {
    const DateParts from = DecodeDate(first);
    DateParts to = DecodeDate(last);
    // Days are settled before months, since borrowing 30 days may make the month too small. From
    // 20 November 2023 to 10 February 2024, day 10 becomes 40 and month 2 becomes 1, then 13 of
    // 2023: 0 years, 2 months, 20 days.
    if (to.day < from.day) {
        to.day += 30;
        --to.month;
    }
    if (to.month < from.month) {
        to.month += 12;
        --to.year;
    }
    return {to.year - from.year, to.month - from.month, to.day - from.day};
}

}  // namespace

int Days365Between(TDateTime first, TDateTime last) {
    if (!AreInOrder(first, last)) return 0;
    const auto [years, months, days] = Distance(first, last);
    return years * 365 + months * 30 + days;
}

int MonthsBetween(TDateTime first, TDateTime last) {
    if (!AreInOrder(first, last)) return 0;
    const auto [years, months, days] = Distance(first, last);
    return years * 12 + months;
}

// The month that has begun counts too, so this gives 1 even for dates that are unset or out of
// order.
int ServiceMonthsInclusive(TDateTime first, TDateTime last) { return MonthsBetween(first, last) + 1; }

int Days360Between(TDateTime first, TDateTime last) {
    if (!AreInOrder(first, last)) return 0;
    const auto number = [](TDateTime date) {
        const auto [year, month, day] = DecodeDate(date);
        // The 31st counts as the 30th: from 30 to 31 January is 0 days.
        return year * 360 + month * 30 + std::min(day, 30);
    };
    return number(last) - number(first);
}

bool IsDateSet(TDateTime date) { return date > FirstRealDate; }

bool IsInMonth(TDateTime date, int year, int month) {
    const DateParts parts = DecodeDate(date);
    return IsDateSet(date) && parts.year == year && parts.month == month;
}

TDateTime FirstDayOfMonth(int year, int month) { return EncodeDate(year, month, 1); }
TDateTime LastDayOfMonth(int year, int month) { return EncodeDate(year, month, DaysInMonth(year, month)); }

double DailyAmount(double monthly) { return double(Truncate(monthly / 30 * 100 + 0.5)) / 100; }

double TruncateToDigits(int digits, double value) {
    const double power = std::pow(10, digits);
    // Rounding to six decimals first absorbs binary noise: 1.15 * 100 is slightly below 115 and
    // would otherwise be truncated to 114.
    return double(Truncate(RoundHalfAway(value * power, 6))) / power;
}
