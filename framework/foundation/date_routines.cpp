/*
 * Derives month lengths and minute differences from dates that count in days, adding 0.5 before
 * truncation to round.
 */
#include "framework/foundation/date_routines.h"

#include "platform/runtime/rounding.h"

int DaysInMonthOf(TDateTime date) {
    const DateParts parts = DecodeDate(date);
    return DaysInMonth(parts.year, parts.month);
}

int MinutesBetween(TDateTime later, TDateTime earlier) {
    constexpr int minutesOfDay = 1440;
    return int(Truncate((later - earlier) * minutesOfDay + 0.5));
}
