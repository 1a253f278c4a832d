/*
 * Counts the days of leave entries in SICIZIN and keeps the entries consistent when an employee
 * leaves or comes back. CountLeave works from the dates of an entry, while CountLeaveUntil finds
 * the part of a leave used up to a given day. SplitLeaveAtExit cuts a leave in two at the exit,
 * CountLeaveAfterExit restores the days of the second part, and JoinLeaveAtExit calls it before
 * merging both. An entry's end date is the day of return, so it isn't a day of leave itself.
 */
#include "module/records/leave_entries.h"

#include <cmath>

#include "framework/data/sql.h"
#include "module/common/company_parameters.h"
#include "module/common/holidays.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/row_dates.h"
#include "module/engine/days/employed_days.h"
#include "platform/runtime/rounding.h"

namespace {

// Numbers as DayOfWeek returns them.
constexpr int Sunday = 1, Saturday = 7;

// The condition for the employee's leave whose `column`, the first day (BASTAR) or day of return (BITTAR), is `day`.
Raw LeaveCondition(const EmployeeMonth& employee, QStringView column, TDateTime day) {
    return {Sql(u"%1 AND NEDENKODU='I' AND COALESCE(IZINNEDKOD,'')<>'CMT' AND %2=%3", employee.ConditionOfEmployee(),
                Raw(column.toString()), SqlDate(day))};
}

}  // namespace

LeaveDays CountLeave(const LeaveEntry& entry, TDateTime returnDate) {
    // Missing days include Saturdays, even where nobody works on them.
    const bool restsOnSaturdays = entry.kind != DaysMissed && HasFiveDayWeek(entry.company);
    const auto isRest = [&](TDateTime day) {
        return DayOfWeek(day) == Sunday || (restsOnSaturdays && DayOfWeek(day) == Saturday);
    };
    // The day of return isn't counted: a start on the 3rd and a return on the 10th give 7 days.
    const int days = int(RoundHalfEven(returnDate - entry.start));
    int restDays = 0;
    for (int day = 0; day < days; ++day) restDays += isRest(entry.start + day);
    // The company's own calendar may have more days of rest.
    const QString calendar =
        ReadText(Sql(u"SELECT LP_YEDEK1 FROM SIRKET WHERE ISYERI=%1", entry.company)).value_or(QString());
    // A calendar day is added only if the weekday rule hasn't counted it, so a listed Sunday isn't
    // taken off twice.
    if (!calendar.isEmpty())
        for (const TXQuery& day :
             Rows(Sql(u"SELECT TARIH FROM TAKVIMTRA WHERE KOD = %1 AND TARIH BETWEEN %2 AND %3 AND TATILTURU = 3",
                      calendar, SqlDate(entry.start), SqlDate(returnDate - 1))))
            restDays += !isRest(day.Field(0)->AsDateTime());
    // For example, Monday to the next Monday in a five-day week gives 7 - 2 = 5 work days. With
    // one public holiday on a weekday, leave taken then returns -4 and 2 days of rest.
    const int workDays = days - restDays;
    if (entry.kind != LeaveTaken) return {double(workDays), double(restDays)};
    // Public holidays are taken off the days of leave, even one on the day of return. The result is at least 0, since
    // no leave may raise the balance.
    const int taken =
        std::max(workDays - CountPublicHolidays(entry.company, entry.start, returnDate, !restsOnSaturdays), 0);
    return {double(-taken), double(restDays)};
}

double CountLeaveUntil(const Leave& leave, const QString& company, TDateTime last) {
    if (last < leave.start) return 0;
    // The whole leave is over by `last`, or has no end date to divide it by, so the stored days
    // apply without a new count.
    if (!IsDateSet(leave.returnDate) || leave.returnDate <= last + 1) return leave.days;
    const int days = int(last - leave.start) + 1;
    const bool restsOnSaturdays = HasFiveDayWeek(company);
    // A Saturday is the day before a Sunday, so the Saturdays of a period are counted as the
    // Sundays of the same period moved on by one day.
    const int saturdays = restsOnSaturdays ? CountSundays(days, leave.start + 1) : 0;
    const int counted = days - CountSundays(days, leave.start) - saturdays -
                        CountPublicHolidays(company, leave.start, last, !restsOnSaturdays);
    // The new count may exceed the days stored with the entry, which stay the upper limit.
    return std::min<double>(counted, leave.days);
}

void SplitLeaveAtExit(const EmployeeMonth& employee, TDateTime exit) {
    // This day serves as the day of return of the first part and as the first day of the second.
    const TDateTime next = exit + 1;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT BASTAR, BITTAR, ISGUNU, HAFTATATILI FROM SICIZIN WHERE %1 AND NEDENKODU='I' AND BASTAR<%2 "
                  "AND BITTAR>%2 AND COALESCE(IZINNEDKOD,'')<>'CMT'",
                  employee.ConditionOfEmployee(), SqlDate(next)))) {
        // Leave taken is stored with negative days, while Leave holds them as a positive number.
        const Leave leave{std::fabs(Amount(row, u"ISGUNU")), StoredDay(row, u"BASTAR"), StoredDay(row, u"BITTAR")};
        const double taken = CountLeaveUntil(leave, employee.company, exit);
        // No day of leave is left after the exit, only days of rest at most, so the entry stays
        // whole.
        if (taken == leave.days) continue;
        // The limit keeps the second part, which gets the remainder, from having less than 0 days
        // of rest.
        const double restDays =
            std::min(CountLeave({employee.company, employee.employee, leave.start}, next).weeklyHolidays,
                     Amount(row, u"HAFTATATILI"));
        const Raw entry = LeaveCondition(employee, u"BASTAR", leave.start);
        // The second part must be inserted before the update below, because it copies the old
        // BITTAR and HAFTATATILI from the row that the update shortens.
        ExecuteSql(
            Sql(u"INSERT INTO SICIZIN (%1, BASTAR, ISGUNU, HAFTATATILI) SELECT %1, %2, 0, HAFTATATILI-%3 FROM SICIZIN "
                "WHERE %4",
                Raw(u"ISYERI, SICILNO, BITTAR, NEDENKODU, IZINNEDKOD, DEVAMSIZID"_s), SqlDate(next), restDays, entry));
        ExecuteSql(Sql(u"UPDATE SICIZIN SET BITTAR=%1, ISGUNU=%2, HAFTATATILI=%3 WHERE %4", SqlDate(next), -taken,
                       restDays, entry));
    }
}

void CountLeaveAfterExit(const EmployeeMonth& employee, TDateTime exit) {
    // Only an entry that still has 0 days matches, so a repeated call doesn't change days already
    // given back.
    const Raw rest{Sql(u"%1 AND ISGUNU=0", LeaveCondition(employee, u"BASTAR", exit + 1))};
    for (const TXQuery& row : Rows(Sql(u"SELECT BITTAR FROM SICIZIN WHERE %1", rest)))
        ExecuteSql(Sql(u"UPDATE SICIZIN SET ISGUNU=%1 WHERE %2",
                       CountLeave({employee.company, employee.employee, exit + 1}, StoredDay(row, u"BITTAR")).workDays,
                       rest));
}

void JoinLeaveAtExit(const EmployeeMonth& employee, TDateTime exit) {
    const Raw until = LeaveCondition(employee, u"BITTAR", exit + 1),
              after = LeaveCondition(employee, u"BASTAR", exit + 1);
    if (!HasRow(Sql(u"SELECT BASTAR FROM SICIZIN WHERE %1", until))) return;
    // The second part needs its days back before the two are added up, or the joined leave would
    // lack them.
    CountLeaveAfterExit(employee, exit);
    for (const TXQuery& row : Rows(Sql(u"SELECT BITTAR, ISGUNU, HAFTATATILI FROM SICIZIN WHERE %1", after))) {
        ExecuteSql(Sql(u"UPDATE SICIZIN SET BITTAR=%1, ISGUNU=ISGUNU+%2, HAFTATATILI=HAFTATATILI+%3 WHERE %4",
                       SqlDate(StoredDay(row, u"BITTAR")), Amount(row, u"ISGUNU"), Amount(row, u"HAFTATATILI"), until));
        // The second part goes last, once its end and its days are in the first.
        ExecuteSql(Sql(u"DELETE FROM SICIZIN WHERE %1", after));
    }
}

Raw LeaveAfterExitCondition(QStringView row) {
    // `row` is the table name or alias of SICIZIN in the caller's query. With an exit on 10 March
    // and a new entry on 20 March, leave from 15 March matches, but leave from 20 March doesn't.
    // An exit date up to 1 January 1900 counts as no exit.
    return {
        Sql(u"(%1.NEDENKODU = 'I' AND COALESCE(%1.IZINNEDKOD, '') <> 'CMT' AND EXISTS (SELECT G.SICILNO FROM "
            "GIRCIK G WHERE G.ISYERI = %1.ISYERI AND G.SICILNO = %1.SICILNO AND G.CIKISTAR > %2 AND G.CIKISTAR < "
            "%1.BASTAR AND NOT EXISTS (SELECT B.SICILNO FROM GIRCIK B WHERE B.ISYERI = G.ISYERI AND B.SICILNO = "
            "G.SICILNO AND B.GIRISTAR > G.GIRISTAR AND B.GIRISTAR <= %1.BASTAR)))",
            Raw(row.toString()), SqlDate(EncodeDate(1900, 1, 1)))};
}

bool IsStored(const LeaveEntry& entry) {
    return HasRow(Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR=%3 AND NEDENKODU=%4",
                      entry.company, entry.employee, SqlDate(entry.start), entry.kind));
}

bool IsDateFree(TDateTime date, const LeaveEntry& entry) {
    // Both comparisons are strict: an entry from the 3rd with return on the 10th blocks the 4th to
    // the 9th. The entry itself, known by its start and kind, is left out, so that it can be
    // changed.
    return !HasRow(
        Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI=%1 AND SICILNO=%2 AND BASTAR < %3 AND BITTAR > %3 AND "
            "NEDENKODU<>'H' AND (BASTAR<>%4 OR NEDENKODU<>%5)",
            entry.company, entry.employee, SqlDate(date), SqlDate(entry.start), entry.kind));
}

bool HasLeaveBetween(const EmployeeMonth& employee, TDateTime first, TDateTime last) {
    // A leave whose day of return is `first` doesn't count, since the employee is back on that
    // day.
    return HasRow(
        Sql(u"SELECT BASTAR FROM SICIZIN WHERE %1 AND NEDENKODU='I' AND COALESCE(IZINNEDKOD,'')<>'CMT' AND "
            "BASTAR<=%2 AND BITTAR>%3",
            employee.ConditionOfEmployee(), SqlDate(last), SqlDate(first)));
}

bool EnclosesAnotherEntry(const LeaveEntry& entry, TDateTime returnDate) {
    // Entries that cover no days are skipped by BITTAR > BASTAR, and the entry itself by its start
    // and kind.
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
    // A missing part converts to 0, so an empty text gives the same key as "0/0".
    return {item.section(u'/', 0, 0).toInt(), item.section(u'/', 1).toInt()};
}

void AddMissingDayReason(const QString& code) {
    if (!code.isEmpty() && !HasRow(Sql(u"Select Grup_kod from EKSIKKOD where Grup_kod=%1", code)))
        ExecuteSql(Sql(u"Insert into EKSIKKOD (Grup_kod) values(%1)", code));
}
