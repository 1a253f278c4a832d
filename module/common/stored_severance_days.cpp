#include "module/common/stored_severance_days.h"

#include "framework/data/sql.h"

void ForgetStoredSeveranceDays(const EmployeeMonth& employee) {
    ExecuteSql(Sql(u"UPDATE TBLKIDEM SET CALG=0, IHBG=0 WHERE %1", employee.ConditionOfEmployee()));
}
