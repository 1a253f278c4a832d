/*
 * Keeps the yearly amounts in KIDEMPUA, one row for each employee and item, in step with wage
 * codes and payroll. The amounts come either from a database function, in CalculateItemAmounts, or
 * from the sum of paid lines, in CopyAmountsFromPayroll. PaidSumSql and FixedAmountSql only build
 * SQL text, which the public functions put into their own statements.
 */
#include "module/termination/severance_items.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/batch_run.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"

namespace {

Raw EmployeesSql(const QString& wageCode) {
    return {
        Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND HESAPKODU=%2", CompanyMonth::Current().Condition(), wageCode)};
}

// Sums what the item has paid in twelve months. Each part of a month has payroll lines of its own, and all of them
// count.
Raw PaidSumSql() {
    // In March 2024 the window runs from April 2023 (2023*12+4=24280) to 24291, twelve months with
    // both ends. The sum refers to columns of KIDEMPUA, so it works only inside a statement on
    // that table.
    const CompanyMonth month = CompanyMonth::Current();
    return {
        Sql(u"(SELECT SUM(P.TUTAR) FROM PUANTAJ P WHERE P.ISYERI=%1 AND P.SICILNO=KIDEMPUA.SICILNO AND "
            "P.TIP=KIDEMPUA.TIP AND P.SIRA_NO=KIDEMPUA.SIRA_NO AND P.YIL>=%2 AND P.YIL*12+P.AY "
            "BETWEEN %3 AND %4)",
            month.company, month.year - 1, month.Shifted(-11).Number(), month.Number())};
}

// The arguments are SQL text, so they can be values for one item or column names for a whole
// table. The item may be fixed by the wage code's details of this month or by the company's
// KIDEMDET rows; the employee needs a month row in either case.
Raw FixedAmountSql(const Raw& employee, const Raw& kind, const Raw& number) {
    const CompanyMonth month = CompanyMonth::Current();
    const Raw isFixed(Sql(u"D.HESAPKODU=M.HESAPKODU AND D.TIP=%1 AND D.SIRA_NO=%2 AND D.CARPAN='B'", kind, number));
    return {
        Sql(u"SELECT M.AY FROM SICILAY M WHERE %1 AND M.SICILNO=%2 AND (EXISTS (SELECT D.TIP FROM HESAPDET D WHERE "
            "%3 AND %4) OR EXISTS (SELECT D.TIP FROM KIDEMDET D WHERE D.ISYERI=M.ISYERI AND %4))",
            month.Condition(u"M"), employee, month.Condition(u"D"), isFixed)};
}

}  // namespace

void CalculateItemAmounts(const QString& wageCode, ItemKey item) {
    const CompanyMonth month = CompanyMonth::Current();
    // The update below reaches only existing rows, so missing ones are first added with 0. NOT
    // EXISTS prevents duplicates.
    ExecuteSql(
        Sql(u"INSERT INTO KIDEMPUA (ISYERI,SICILNO,TIP,SIRA_NO,TUTAR) SELECT M.ISYERI,M.SICILNO,%1,%2,0 FROM SICILAY M "
            "WHERE %3 AND M.HESAPKODU=%4 AND NOT EXISTS (SELECT K.TIP FROM KIDEMPUA K WHERE K.ISYERI=M.ISYERI AND "
            "K.SICILNO=M.SICILNO AND %5)",
            item.kind, item.number, month.Condition(u"M"), wageCode, item.Condition()));
    // Lives until the function returns, so it spans the update but not the insert.
    const UnchangedPayroll unchanged;
    ExecuteSql(
        Sql(u"UPDATE KIDEMPUA SET TUTAR=%1KIDTUTARHESAPLA(ISYERI,SICILNO,%2,%3,0,TIP,SIRA_NO,%4) WHERE "
            "ISYERI=%5 AND %6 AND SICILNO IN (%7)",
            Raw(GetDboPrefix()), month.year, month.month, AmountDecimals(), month.company, item.Condition(),
            EmployeesSql(wageCode)));
}

void DeleteItemAmounts(const QString& wageCode, ItemKey item) {
    // Goes by this month's wage code: amounts of employees who now have another code stay.
    ExecuteSql(Sql(u"DELETE FROM KIDEMPUA WHERE ISYERI=%1 AND %2 AND SICILNO IN (%3)", CurrentCompany(),
                   item.Condition(), EmployeesSql(wageCode)));
}

bool IsFixedAmount(const QString& employee, ItemKey item) {
    // The employee number needs SqlValue to become a literal, since Raw is inserted unchanged.
    return HasRow(
        FixedAmountSql({SqlValue(employee).Text()}, {QString::number(item.kind)}, {QString::number(item.number)}).text);
}

double PaidInTwelveMonths(const QString& employee, ItemKey item) {
    // Selects from KIDEMPUA because the sum is tied to its row, so the employee must have a row
    // for the item.
    return ReadNumber(Sql(u"SELECT %1 FROM KIDEMPUA WHERE ISYERI=%2 AND SICILNO=%3 AND %4", PaidSumSql(),
                          CurrentCompany(), employee, item.Condition()));
}

void CopyAmountsFromPayroll(BatchRun& run) {
    run.Together([] {
        // Without paid lines the sum is null, and null>0 is not true, so such rows are left alone.
        ExecuteSql(Sql(u"UPDATE KIDEMPUA SET TUTAR=%1 WHERE ISYERI=%2 AND EXISTS (%3) AND %1>0", PaidSumSql(),
                       CurrentCompany(),
                       FixedAmountSql({u"KIDEMPUA.SICILNO"_s}, {u"KIDEMPUA.TIP"_s}, {u"KIDEMPUA.SIRA_NO"_s})));
    });
}
