#include "module/common/minimum_wage_exemption.h"

#include "framework/data/xquery.h"

void ExemptMinimumWage(const YearMonth& month, const Raw& employeeMonths) {
    if (month.year < FirstYearOfExemptMinimumWage) return;
    TXQuery query(nullptr);
    query.SetLog(false);  // not logged, since one statement changes the whole payroll
    query.Execute(
        Sql(u"UPDATE TBLSICILAY SET S_YEDEK2='E' WHERE %1 AND (S_YEDEK2 IS NULL OR S_YEDEK2='')", employeeMonths));
}
