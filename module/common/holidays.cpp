#include "module/common/holidays.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/payroll_numbers.h"

int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last) {
    TXQuery query(nullptr);
    if (first > last || !query.RecSQL(Sql(u"SELECT LP_YEDEK1 FROM SIRKET WHERE ISYERI=%1", Isyeri))) return 0;
    const QString calendar = query.Field(0)->AsString();
    if (!query.RecSQL(Sql(u"SELECT TARIH FROM TAKVIMTRA WHERE KOD = %1 AND TARIH BETWEEN %2 AND %3 AND TATILTURU <> 3",
                          calendar, SqlDate(first), SqlDate(last))))
        return 0;
    // Which number a database gives to Sunday depends on its settings.
    int days = 0;
    for (; !query.Eof(); query.Next()) days += DayOfWeek(query.Field(0)->AsDateTime()) != 1;
    return days;
}

int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year) {
    return CountPublicHolidays(Isyeri, FirstDayOfMonth(year, month), LastDayOfMonth(year, month));
}
