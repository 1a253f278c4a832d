/*
 * Loads the company's row, its workplace data and the employees with unpaid leave once, in the
 * constructor. Only the sum of difference payrolls is queried anew at each call.
 */
#include "module/sgk_online/premium/declared_company.h"

#include "framework/data/sql.h"
#include "module/common/company_parameters.h"
#include "module/engine/days/leave_days.h"
#include "module/sgk_online/declarations.h"

namespace {

bool CountsActualLeaveDays(const TDataSet& PerGenel) {
    return IsDateSetNotAfterMonthStart(Count(PerGenel, u"SIMDIKIYIL"), Count(PerGenel, u"SIMDIKIAY"),
                                       StartOfLeaveAsWorkedDays(PerGenel));
}

}  // namespace

// Members are initialised in the order of the header: Results needs Month, and the leave flag
// needs Results. The options are held by reference and must outlive this object.
DeclaredCompany::DeclaredCompany(const QString& code, const PremiumOptions& options)
    : Month{options.month, code},
      Results(Month, options.isDifference),
      options_(options),
      countsActualLeave_(CountsActualLeaveDays(Results.Row())) {
    row_.RecSQL(CompanyOfMonthSql(code, Month.year, Month.month));
    workplace_ = TISYERIData(row_);
    // Takes leave that overlaps the month: for March, one from 20 February to 5 March counts.
    // Leave begun within the month counts whatever its end date.
    for (const TXQuery& row :
         Rows(Sql(u"SELECT DISTINCT SICILNO FROM SICIZIN WHERE ISYERI = %1 AND NEDENKODU = 'E' AND BASTAR <= %3 AND "
                  "(BITTAR >= %2 OR BASTAR >= %2)",
                  code, SqlDate(Month.FirstDay()), SqlDate(Month.LastDay()))))
        withUnpaidLeave_.insert(row.Field(0)->AsString());
}

int DeclaredCompany::PartCountOfMonth() const { return Count(Results.Row(), u"KACAYICI"); }

// Year and month become one running number, so a range may cross a year: December 2023 is 24288
// and January 2024 is 24289.
puantaj_record DeclaredCompany::SumOfChosenDifferences(const QString& employee) const {
    if (!options_.addsDifferenceTaxes) return {};
    return SumOfTotals(
        RowsOf(employee, Sql(u"SELECT * FROM FPUAN WHERE %1 AND AYICI = 0 AND YIL * 12 + AY BETWEEN %2 AND %3",
                             Month.Employee(employee).ConditionOfEmployee(), options_.firstDifference.Number(),
                             options_.lastDifference.Number())));
}
