/*
 * Counts the children in a single UPDATE, so running it again simply replaces the earlier number.
 */
#include "module/records/allowance_children.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"

namespace {

Raw BirthdaySql(int age) {
    return {IsSqlServer() ? Sql(u"DATEADD(YEAR,%1,DTAR)", age) : Sql(u"ADD_MONTHS(DTAR,%1)", age * 12)};
}

}  // namespace

void RecountAllowanceChildren(const EmployeeMonth& month) {
    // The birthday must lie after the month's last day: a child who turns 18 on 31 March no longer
    // counts for March, unless he is a student.
    ExecuteSql(
        Sql(u"UPDATE TBLSICILAY SET B_YEDEK1=(SELECT COUNT(*) FROM ES_COCUK E WHERE %1 AND TUR NOT IN (1,2,3) AND "
            "ASGDAHIL='E' AND (%2 > %4 OR (E.TAHSILI IN ('Y','S','U') AND %3 > %4))) WHERE %5",
            month.ConditionOfEmployee(u"E"), BirthdaySql(18), BirthdaySql(25), SqlDate(month.LastDay()),
            month.Condition()));
}
