#include "module/records/leave_entries.h"

#include "framework/data/sql.h"
#include "module/common/holidays.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr int Sunday = 1;

// Those that the company has beside Sundays.
int CountCalendarRestDays(const QString& company, TDateTime first, TDateTime last) {
    const std::optional<QString> calendar = ReadText(Sql(u"SELECT LP_YEDEK1 FROM SIRKET WHERE ISYERI=%1", company));
    if (!calendar || calendar->isEmpty()) return 0;
    int days = 0;
    for (const TXQuery& day :
         Rows(Sql(u"SELECT TARIH FROM TAKVIMTRA WHERE KOD = %1 AND TARIH BETWEEN %2 AND %3 AND TATILTURU = 3",
                  *calendar, SqlDate(first), SqlDate(last))))
        days += DayOfWeek(day.Field(0)->AsDateTime()) != Sunday;
    return days;
}

}  // namespace

LeaveDays CountLeave(const LeaveEntry& entry, TDateTime returns) {
    const int days = int(RoundHalfEven(returns - entry.start));
    int restDays = CountCalendarRestDays(entry.company, entry.start, returns - 1);
    for (int day = 0; day < days; ++day) restDays += DayOfWeek(entry.start + day) == Sunday;
    const int workDays = days - restDays;
    if (entry.kind != LeaveTaken) return {double(workDays), double(restDays)};
    // A holiday on the day of return is let off too, but no leave may raise the balance.
    const int taken = std::max(workDays - CountPublicHolidays(entry.company, entry.start, returns), 0);
    return {double(-taken), double(restDays)};
}

bool IsStored(const LeaveEntry& entry) {
    return HasRow(Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR=%3 AND NEDENKODU=%4",
                      entry.company, entry.employee, SqlDate(entry.start), entry.kind));
}

bool IsDateFree(TDateTime date, const LeaveEntry& own) {
    return !HasRow(
        Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR < %3 AND BITTAR > %3 AND "
            "NEDENKODU<>'H' AND (BASTAR<>%4 OR NEDENKODU<>%5)",
            own.company, own.employee, SqlDate(date), SqlDate(own.start), own.kind));
}

bool EnclosesAnother(const LeaveEntry& entry, TDateTime returns) {
    return HasRow(
        Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR >= %3 AND BITTAR > BASTAR AND "
            "BITTAR <= %4 AND NEDENKODU<>'H' AND (BASTAR<>%3 OR NEDENKODU<>%5)",
            entry.company, entry.employee, SqlDate(entry.start), SqlDate(returns), entry.kind));
}

void AddMissingDayReason(const QString& code) {
    if (!code.isEmpty() && !HasRow(Sql(u"Select Grup_kod from EKSIKKOD where Grup_kod=%1", code)))
        ExecuteSql(Sql(u"Insert into EKSIKKOD (Grup_kod) values(%1)", code));
}
