/*
 * Adds up the days of each employment within the month, with the Sundays and public holidays among
 * them, and only then adjusts the total to the payroll's month of 30 days.
 */
#include "module/engine/days/employed_days.h"

#include "module/common/employments.h"
#include "module/common/holidays.h"
#include "module/common/payroll_settings.h"

MonthDays CountEmployedDays(const EmployeeMonth& month) {
    MonthDays result;
    for (const Employment& work : Employments::Of(month)) {
        const int days = work.DaysIn(month);
        if (days == 0) continue;
        const TDateTime first = std::max(work.entry, month.FirstDay());
        result.days += days;
        result.sundays += CountSundays(days, first);
        result.holidays += CountPublicHolidays(month.company, first, first + days - 1);
    }
    if (month.month == 2 && result.days == month.Days()) result.days = 30;
    if (result.days == 31 && !GetSetting_AYCALGUN()) result.days = 30;
    return result;
}

int CountSundays(int days, TDateTime first) {
    if (days == 0) return 0;
    const int weeks = days / 7;
    const int weekday = DayOfWeek(first);  // 1 is Sunday
    const int fromMonday = weekday == 1 ? 7 : weekday - 1;
    // The days beyond whole weeks hold one more Sunday if they reach day 7. For 30 days from a
    // Saturday, 6 + 2 = 8, so 5.
    return fromMonday + days % 7 >= 8 ? weeks + 1 : weeks;
}
