/*
 * Tells the user which companies of a selection are skipped because their open month differs from
 * the given one.
 */
#include "module/common/other_months.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"

QStringList NotesOnCompaniesInOtherMonths(YearMonth month, const QString& employees) {
    QStringList notes;
    // A different year or a different month is enough: for May 2025, a company in May 2024 gets a
    // note. EXISTS yields one note per company, however many employees it has.
    for (const TXQuery& row :
         Rows(Sql(u"SELECT S.ISYERI FROM SIRKET S WHERE (S.SIMDIKIYIL <> %2 OR S.SIMDIKIAY <> %3) AND EXISTS (SELECT 1 "
                  "FROM (%1) E WHERE E.ISYERI = S.ISYERI) ORDER BY S.ISYERI",
                  Raw(employees), month.year, month.month)))
        notes.append(
            u"İşyeri %1 için işlem yapılmadı, çünkü o işyeri ile bulunduğunuz işyerinin açık ayları farklı."_s.arg(
                Text(row, u"ISYERI")));
    return notes;
}
