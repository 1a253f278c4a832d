/*
 * Finds the employment that counts on a day or in a month when an employee has left and come back.
 * EmploymentUntil reads the history, EmploymentOf prefers the card and falls back on the history,
 * and HadEmployment tests the history within a larger statement.
 */
#include "module/common/employment_dates.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"

EmploymentDates EmploymentUntil(const EmployeeMonth& employee, TDateTime day) {
    for (const TXQuery& row : Rows(
             Sql(u"SELECT GIRISTAR, CIKISTAR FROM GIRCIK WHERE %1 AND GIRISTAR=(SELECT MAX(GIRISTAR) FROM GIRCIK WHERE "
                 "%1 AND GIRISTAR <=%2)",
                 employee.ConditionOfEmployee(), SqlDate(day)))) {
        const TDateTime exit = row.Field(1)->AsDateTime();
        // An exit after the day is given as 0, since he was still employed then. Comparing with
        // day + 1 includes an exit on that day that has a time.
        return {row.Field(0)->AsDateTime(), IsDateSet(exit) && exit < day + 1 ? exit : 0};
    }
    return {};
}

EmploymentDates EmploymentOf(const EmployeeMonth& month, const TDataSet& card) {
    const TDateTime exit = card.FieldByName(u"CIKISTAR")->AsDateTime();
    const EmploymentDates latest{card.FieldByName(u"GIRISTAR")->AsDateTime(), IsDateSet(exit) ? exit : 0};
    if (latest.entry <= month.LastDay()) return latest;
    const EmploymentDates before = EmploymentUntil(month, month.LastDay());
    // For March and a card entry of 10 April, an earlier employment that ended on 20 March is
    // taken, but not one that ended on 20 February.
    return before.entry != 0 && (before.exit == 0 || before.exit >= month.FirstDay()) ? before : latest;
}

Raw HadEmployment(const QString& cards, TDateTime first, TDateTime last) {
    return HadEmployment(cards, Raw{Sql(u"%1", SqlDate(first))}, Raw{Sql(u"%1", SqlDate(last))});
}

// The inner select uses the name G, so `cards` must be a different one.
Raw HadEmployment(const QString& cards, const Raw& first, const Raw& last) {
    return {
        Sql(u"EXISTS (SELECT G.SICILNO FROM GIRCIK G WHERE G.ISYERI = %1.ISYERI AND G.SICILNO = %1.SICILNO AND "
            "G.GIRISTAR <= %3 AND G.CIKISTAR >= %2)",
            Raw(cards), first, last)};
}

bool LeavesIn(const EmployeeMonth& month) { return month.Contains(EmploymentUntil(month, month.LastDay()).exit); }
