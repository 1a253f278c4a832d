/*
 * Converts payroll line values between hours, days and months by way of one measure, the value of
 * a single day in the line's unit. ConvertValue uses it to change a value's unit, and SumLineDays
 * to bring a month's lines to days.
 */
#include "module/engine/days/line_days.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/paid_lines.h"

char WageMultiplier(char carpan, char wageKind) { return carpan != 'U' ? carpan : wageKind == 'S' ? 'S' : 'G'; }

double ValueOfDay(char carpan, char wageKind, double dailyHours) {
    switch (carpan) {
        case 'A': return 1.0 / 30;
        case 'G': return 1;
        case 'S': return dailyHours;
        default: return WageMultiplier('U', wageKind) == 'S' ? dailyHours : 1;
    }
}

double ConvertValue(double value, const LineUnit& before, const LineUnit& now, double dailyHours) {
    const auto ofDay = [&](const LineUnit& unit) {
        const char letter = unit.carpan.isEmpty() ? ' ' : unit.carpan.front().toLatin1();
        return IsTimeMultiplier(letter) ? ValueOfDay(letter, unit.wageKind, dailyHours) : 0;
    };
    const double dayBefore = ofDay(before), dayNow = ofDay(now);
    // With 7.5 hours a day, 2 days become 2 / 1 * 7.5 = 15 hours. A unit worth 0 is no time, or
    // lacks its daily hours, and must not become a divisor.
    return dayBefore > 0 && dayNow > 0 && dayBefore != dayNow ? value / dayBefore * dayNow : value;
}

double SumLineDays(const EmployeeMonth& month, const LineDayRule& rule) {
    double days = 0;
    for (const TXQuery& line : Rows(Sql(
             u"SELECT P.DEGER, D.CARPAN FROM %1 WHERE %2 AND P.TIP IN (1,2) AND %3 AND D.CARPAN IN (%4)", PaidLinesSql,
             rule.ofAllParts ? month.ConditionOfAllParts(u"P") : month.Condition(u"P"),
             Raw(rule.leaveOnly ? u"D.SSK_GUN = 'I'"_s : u"D.SSK_GUN <> 'H'"_s), QuotedLettersSql(TimeMultipliers)))) {
        const char kind = Letter(line, u"CARPAN");
        const double value = Amount(line, u"DEGER");
        const double ofDay = ValueOfDay(kind, rule.wageKind, rule.dailyHours);
        // Months take their length from the rule instead of the fixed 1/30, so a caller can count
        // a month with other than 30 days.
        if (kind == 'A')
            days += value * rule.daysOfMonthItem;
        else if (ofDay > 0)
            days += value / ofDay;
    }
    return days;
}
