#include "module/records/leave_entries.h"

#include "framework/data/sql.h"
#include "module/common/company_parameters.h"
#include "module/common/holidays.h"
#include "module/common/parameter_row.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr int Sunday = 1, Saturday = 7;

}  // namespace

LeaveDays CountLeave(const LeaveEntry& entry, TDateTime returnDate) {
    // Missing days include Saturdays, even where nobody works on them.
    const bool restsOnSaturdays = entry.kind != DaysMissed && HasFiveDayWeek(entry.company);
    const auto isRest = [&](TDateTime day) {
        return DayOfWeek(day) == Sunday || (restsOnSaturdays && DayOfWeek(day) == Saturday);
    };
    const int days = int(RoundHalfEven(returnDate - entry.start));
    int restDays = 0;
    for (int day = 0; day < days; ++day) restDays += isRest(entry.start + day);
    // The company's own calendar may have more days of rest.
    const QString calendar =
        ReadText(Sql(u"SELECT LP_YEDEK1 FROM SIRKET WHERE ISYERI=%1", entry.company)).value_or(QString());
    if (!calendar.isEmpty())
        for (const TXQuery& day :
             Rows(Sql(u"SELECT TARIH FROM TAKVIMTRA WHERE KOD = %1 AND TARIH BETWEEN %2 AND %3 AND TATILTURU = 3",
                      calendar, SqlDate(entry.start), SqlDate(returnDate - 1))))
            restDays += !isRest(day.Field(0)->AsDateTime());
    const int workDays = days - restDays;
    if (entry.kind != LeaveTaken) return {double(workDays), double(restDays)};
    // Public holidays are taken off the days of leave, even one on the day of return. The result is at least 0, since
    // no leave may raise the balance.
    const int taken =
        std::max(workDays - CountPublicHolidays(entry.company, entry.start, returnDate, !restsOnSaturdays), 0);
    return {double(-taken), double(restDays)};
}

bool IsStored(const LeaveEntry& entry) {
    return HasRow(Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR=%3 AND NEDENKODU=%4",
                      entry.company, entry.employee, SqlDate(entry.start), entry.kind));
}

bool IsDateFree(TDateTime date, const LeaveEntry& entry) {
    return !HasRow(
        Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR < %3 AND BITTAR > %3 AND "
            "NEDENKODU<>'H' AND (BASTAR<>%4 OR NEDENKODU<>%5)",
            entry.company, entry.employee, SqlDate(date), SqlDate(entry.start), entry.kind));
}

bool EnclosesAnotherEntry(const LeaveEntry& entry, TDateTime returnDate) {
    return HasRow(
        Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR >= %3 AND BITTAR > BASTAR AND "
            "BITTAR <= %4 AND NEDENKODU<>'H' AND COALESCE(IZINNEDKOD,'')<>'CMT' AND (BASTAR<>%3 OR NEDENKODU<>%5)",
            entry.company, entry.employee, SqlDate(entry.start), SqlDate(returnDate), entry.kind));
}

// Entries that a clerk has made have an end date, so they don't match.
Raw TransferredLeaveCondition(QStringView row) {
    return {
        Sql(u"EXISTS (SELECT D.BASTAR FROM SICIZIN D WHERE D.ISYERI = %1.ISYERI AND D.SICILNO = %1.SICILNO AND "
            "D.BASTAR = %1.CIKISTAR AND D.NEDENKODU = 'D' AND D.ISGUNU < 0 AND D.BITTAR IS NULL)",
            Raw(row.toString()))};
}

ItemKey ItemOfPaidOutLeave(const TDataSet& entry) {
    const QString item = Text(entry, u"IZINNEDKOD");  // kind and number, such as "1/12"; "0/0" for none
    return {item.section(u'/', 0, 0).toInt(), item.section(u'/', 1).toInt()};
}

void AddMissingDayReason(const QString& code) {
    if (!code.isEmpty() && !HasRow(Sql(u"Select Grup_kod from EKSIKKOD where Grup_kod=%1", code)))
        ExecuteSql(Sql(u"Insert into EKSIKKOD (Grup_kod) values(%1)", code));
}
