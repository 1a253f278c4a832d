/*
 * Recomputes the stored amounts of an employee month's payroll lines inside the database. TUTAR is
 * calculated from Deger first, then the wage rounding is settled, and last the net is taken from
 * TUTAR. Both updates pick their lines by the same condition, which ties them to the items of the
 * wage code.
 */
#include "module/period/line_recalculation.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"

Raw LinesOfItems(const EmployeeMonth& month, const QString& wageCode, const QString& ofItems) {
    return {
        Sql(u"%1 AND EXISTS (SELECT D.TIP FROM HESAPDET D WHERE %2 AND D.HESAPKODU=%3 AND D.TIP=PUANTAJ.TIP AND "
            "D.SIRA_NO=PUANTAJ.SIRA_NO AND %4)",
            month.Condition(), month.CompanyMonth::Condition(u"D"), wageCode, Raw(ofItems))};
}

void RecalculateLines(const EmployeeMonth& month, const QString& wageCode, int Hesaplandi, int Hesaplanacak,
                      const QString& ofItems) {
    ExecuteSql(
        Sql(u"UPDATE PUANTAJ SET TUTAR=%1tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,%2,%3,Deger,'H',%4,"
            "'H') WHERE %5",
            Raw(GetDboPrefix()), Hesaplandi, Hesaplanacak, AmountDecimals(), LinesOfItems(month, wageCode, ofItems)));
    SettleWageRounding(month);
    const QString agreedAsNet = Sql(u"%1 AND %2", Raw(ofItems), IsNetWithoutFormulaCondition());
    // Runs last, so that NETI takes TUTAR as the rounding step left it. Lines of TIP 4 keep their
    // NETI.
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET NETI=TUTAR WHERE TIP<>4 AND %1", LinesOfItems(month, wageCode, agreedAsNet)));
}
