#include "module/engine/days/employed_days.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/holidays.h"
#include "module/engine/days/leave_days.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"

MonthDays CountEmploymentDaysInMonth(const QString& Isyeri, const QString& SicilNo, bool latestOnly,
                                     TDateTime reference) {
    MonthDays result;
    TXQuery spells(nullptr);
    QString sql = Sql(u"SELECT GIRISTAR,CIKISTAR FROM GIRCIK WHERE SICILNO=%1 AND ISYERI=%2 AND GIRISTAR<=%3", SicilNo,
                      Isyeri, SqlDate(reference));
    if (latestOnly) sql += u" ORDER BY GIRISTAR DESC"_s;
    if (!spells.RecSQL(sql)) return result;

    const auto [year, month, day] = DecodeDate(reference);
    for (; !spells.Eof(); spells.Next()) {
        const TDateTime exit = spells.FieldByName(u"CIKISTAR")->AsDateTime();
        if (IsInMonth(exit, year, month)) {
            const TDateTime entry = spells.FieldByName(u"GIRISTAR")->AsDateTime();
            const TDateTime first = IsInMonth(entry, year, month) ? entry : FirstDayOfMonth(year, month);
            const int days = DecodeDate(exit).day - DecodeDate(first).day + 1;
            result.days += days;
            result.sundays += CountSundays(days, first);
            result.holidays += CountPublicHolidays(Isyeri, first, exit);
        }
        if (latestOnly) break;
    }
    return result;
}

int CountEmployedDaysOfCurrentMonth(const TDataSet& Sirket, const QString& SicilNo, bool latestOnly, TDateTime GirisTar,
                                    TDateTime CikisTar) {
    return CountEmployedDaysOfMonth(Count(Sirket, u"SIMDIKIYIL"), Count(Sirket, u"SIMDIKIAY"), Text(Sirket, u"ISYERI"),
                                    SicilNo, GirisTar, CikisTar, latestOnly)
        .days;
}
