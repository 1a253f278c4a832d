#include "module/common/holidays.h"

#include "framework/data/sql.h"
#include "module/common/payroll_numbers.h"

int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last, bool withSaturdays) {
    TXQuery query(nullptr);
    if (first > last || !query.RecSQL(Sql(u"SELECT LP_YEDEK1 FROM SIRKET WHERE ISYERI=%1", Isyeri))) return 0;
    const QString calendar = query.Field(0)->AsString();
    if (!query.RecSQL(Sql(u"SELECT TARIH FROM TAKVIMTRA WHERE KOD = %1 AND TARIH BETWEEN %2 AND %3 AND TATILTURU <> 3",
                          calendar, SqlDate(first), SqlDate(last))))
        return 0;
    // The weekday is checked here and not in SQL, since the number of a weekday depends on the database's settings.
    int days = 0;
    for (; !query.Eof(); query.Next()) {
        const int day = DayOfWeek(query.Field(0)->AsDateTime());
        days += day != 1 && (withSaturdays || day != 7);
    }
    return days;
}

int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year) {
    return CountPublicHolidays(Isyeri, FirstDayOfMonth(year, month), LastDayOfMonth(year, month));
}
