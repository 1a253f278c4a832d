#include "module/common/employment_dates.h"

#include "framework/data/sql.h"

EmploymentDates EmploymentUntil(const EmployeeMonth& employee, TDateTime day) {
    for (const TXQuery& row : Rows(
             Sql(u"SELECT GIRISTAR, CIKISTAR FROM GIRCIK WHERE %1 AND GIRISTAR=(SELECT MAX(GIRISTAR) FROM GIRCIK WHERE "
                 "%1 AND GIRISTAR <=%2)",
                 employee.ConditionOfEmployee(), SqlDate(day)))) {
        const TDateTime exit = row.Field(1)->AsDateTime();
        return {row.Field(0)->AsDateTime(), exit < day + 1 ? exit : 0};
    }
    return {};
}
