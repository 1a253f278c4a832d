/*
 * Keeps the leave entries in SICIZIN and the payroll lines that pay them out in step. A closing
 * holds its days as a negative ISGUNU and its payroll item in IZINNEDKOD. It starts without an
 * item, and StoreItemOfClosings() fills that in later. Where the number of days changes,
 * ChangeClosing() writes the entry first and then corrects the line by the difference.
 */
#include "module/records/automatic_leave.h"

#include <cmath>

#include "framework/data/sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/row_dates.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/grossed_nets.h"
#include "platform/runtime/rounding.h"

namespace {

// Programs 195 and 196 store in IZINNEDKOD which item pays out the leave, such as "1/12", or "0/0" if the leave isn't
// paid. Other closed leave has no slash there.
const QString ClosedBy196Condition = u"(NEDENKODU='K' AND IZINNEDKOD LIKE '%/%')"_s;

QString TextOf(ItemKey item) { return u"%1/%2"_s.arg(item.kind).arg(item.number); }

// Names the company but no employee, so callers that mean one employee must add SICILNO
// themselves.
Raw ClosedIn(const CompanyMonth& month) {
    return {Sql(u"ISYERI=%1 AND BASTAR BETWEEN %2 AND %3 AND (%4 OR %5)", month.company, SqlDate(month.FirstDay()),
                SqlDate(month.LastDay()), Raw(ClosedBy196Condition), ClosedWithMonthCondition())};
}

// Looks at the current part of the month and at earlier ones, since leave paid in a closed part
// has an empty line now. A closing without an item (kind 0) is unpaid.
bool IsPaid(const EmployeeMonth& month, const TDataSet& closing) {
    const ItemKey item = ItemOfPaidOutLeave(closing);
    return item.kind != 0 && (ReadLine(month, item).deger != 0 || ReadEarlierParts(month, item).deger != 0);
}

// `days` can be negative. An empty line stays empty.
void AddDaysToLine(const EmployeeMonth& month, ItemKey item, double days) {
    const LineAmounts line = ReadLine(month, item);
    TXQuery SicilAy(nullptr);
    if (line.deger == 0 || !SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAYEKR WHERE %1", month.Condition()))) return;
    const auto definition = DefinitionOf(SicilAy, item);
    if (!definition) return;
    const TBordroGlobalQueries parameters(month);
    const TDataSet& Sirket = parameters.xqPerGenel();
    const double ofDay =
        ValueOfDay(Letter(*definition, u"CARPAN"), Letter(SicilAy, u"UCRET_NEVI"), GetDailyHours(SicilAy, Sirket));
    GrossedNets nets(month);
    // With 7.5 for a day, a line of 75 and -2 days become 60. With -12 days the result would be
    // -15, so the line gets 0.
    nets.SetValue(SicilAy, Sirket, item, ZeroIfNegative(RoundHalfAway(line.deger + days * ofDay, 6)));
    nets.GrossUp(SicilAy);
}

// Changes the days that an entry takes off the balance, also in the payroll line that pays them. 0 deletes the entry.
void ChangeClosing(const EmployeeMonth& month, const TDataSet& closing, double days) {
    const TDateTime day = StoredDay(closing, u"BASTAR");
    const Raw entry{Sql(u"%1 AND BASTAR=%2 AND NEDENKODU='K'", month.ConditionOfEmployee(), SqlDate(day))};
    // BITTAR moves on by whole days only: 7.5 days from 10 March end on 17 March.
    ExecuteSql(days == 0 ? Sql(u"DELETE FROM SICIZIN WHERE %1", entry)
                         : Sql(u"UPDATE SICIZIN SET ISGUNU=%1, BITTAR=%2 WHERE %3", -days,
                               SqlDate(day + std::trunc(days)), entry));
    const ItemKey item = ItemOfPaidOutLeave(closing);
    if (item.kind == 0) return;
    // Asked after the DELETE above. If no closing is left in the month, the line has nothing to
    // pay and is emptied, whatever it held.
    if (!HasClosings(month)) return ExecuteSql(LineUpdate(month, item, LineAmounts()));
    // `closing` was read before the UPDATE and still has the old days, as a negative number. Going
    // from 10 days to 7 gives 7 + -10 = -3 for the line.
    AddDaysToLine(month, item, days + Amount(closing, u"ISGUNU"));
}

}  // namespace

// A Saturday doesn't say which leave it belongs to, so it goes with the latest earned leave on or
// before it. For March, leave of 10 March takes a Saturday in early April along, unless newer
// leave lies between, and a Saturday in March that follows leave of 20 February is left out. If
// the card has no such leave, `otherDay` decides, and its default NULL matches nothing.
Raw EarnedLeaveCondition(TDateTime first, TDateTime last, const Raw& otherDay) {
    const Raw between{Sql(u"BETWEEN %1 AND %2", SqlDate(first), SqlDate(last))};
    return {
        Sql(u"((NEDENKODU='H' AND BITTAR IS NULL AND BASTAR %1) OR (IZINNEDKOD='CMT' AND BASTAR>=%2 AND "
            "COALESCE((SELECT MAX(H.BASTAR) FROM SICIZIN H WHERE H.ISYERI=SICIZIN.ISYERI AND "
            "H.SICILNO=SICIZIN.SICILNO AND H.NEDENKODU='H' AND H.BITTAR IS NULL AND H.BASTAR<=SICIZIN.BASTAR),%3) %1))",
            between, SqlDate(first), otherDay)};
}

void DeleteEarnedLeave(const EmployeeMonth& employee, TDateTime first, TDateTime last) {
    ExecuteSql(
        Sql(u"DELETE FROM SICIZIN WHERE %1 AND %2", employee.ConditionOfEmployee(), EarnedLeaveCondition(first, last)));
}

// Entries of CloseBalance() don't match, because they have an end date and "0/0". Once
// StoreItemOfClosings() has written an item, a leaver's entry stops matching too.
Raw ClosedWithMonthCondition() {
    return {u"(NEDENKODU='K' AND BITTAR IS NULL AND COALESCE(IZINNEDKOD,'') NOT LIKE '%/%')"_s};
}

Raw PaidWithOtherItemCondition(QStringView row, ItemKey item) {
    // `row` goes into the SQL as it is, so it must be a table name or alias. Sql() uses % for its
    // parameters, hence %% here, while the conditions passed as Raw have a single %.
    return {
        Sql(u"EXISTS (SELECT P.BASTAR FROM SICIZIN P WHERE P.ISYERI = %1.ISYERI AND P.SICILNO = %1.SICILNO AND "
            "P.BASTAR = %1.BASTAR AND P.NEDENKODU = 'K' AND %1.NEDENKODU = 'K' AND P.IZINNEDKOD LIKE '%%/%%' AND "
            "P.IZINNEDKOD NOT IN ('0/0', %2))",
            Raw(row.toString()), TextOf(item))};
}

void CloseBalance(const EmployeeMonth& month, TDateTime day, double days) {
    // The days are negative because they come off the balance. "0/0" marks the entry as not paid
    // by any item yet.
    ExecuteSql(
        Sql(u"INSERT INTO SICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, HAFTATATILI, NEDENKODU, IZINNEDKOD) VALUES "
            "(%1, %2, %3, %4, %5, 0, 'K', %6)",
            month.company, month.employee, SqlDate(day), SqlDate(day + std::trunc(days)), -days, TextOf({0, 0})));
}

bool HasClosings(const EmployeeMonth& month) {
    return HasRow(Sql(u"SELECT BASTAR FROM SICIZIN WHERE %1 AND NEDENKODU='K' AND BASTAR BETWEEN %2 AND %3",
                      month.ConditionOfEmployee(), SqlDate(month.FirstDay()), SqlDate(month.LastDay())));
}

// `employeesSql` is a query that returns SICILNO. Whether a closing is paid depends on its payroll
// line, so the entries are checked one by one.
void DeleteUnpaidClosings(const CompanyMonth& month, const Raw& employeesSql) {
    for (const TXQuery& row :
         Rows(Sql(u"SELECT * FROM SICIZIN WHERE %1 AND SICILNO IN (%2)", ClosedIn(month), employeesSql)))
        if (const EmployeeMonth his = month.Employee(Text(row, u"SICILNO")); !IsPaid(his, row))
            ExecuteSql(Sql(u"DELETE FROM SICIZIN WHERE %1 AND BASTAR=%2 AND NEDENKODU='K'", his.ConditionOfEmployee(),
                           SqlDate(StoredDay(row, u"BASTAR"))));
}

void StoreItemOfClosings(const EmployeeMonth& month, ItemKey item) {
    // An entry without a code counts as "0/0", so leave closed with the month gets the item as
    // well.
    ExecuteSql(Sql(u"UPDATE SICIZIN SET IZINNEDKOD=%1 WHERE SICILNO=%2 AND %3 AND COALESCE(IZINNEDKOD,'0/0')='0/0'",
                   TextOf(item), month.employee, ClosedIn(month)));
}

void ReduceClosings(const EmployeeMonth& month, double days) {
    for (const TXQuery& row : Rows(Sql(u"SELECT * FROM SICIZIN WHERE SICILNO=%1 AND %2 ORDER BY BASTAR DESC",
                                       month.employee, ClosedIn(month)))) {
        // Leave whose payroll line is empty was paid out by an earlier part of the month, so it can't be reduced any
        // more.
        if (ReadLine(month, ItemOfPaidOutLeave(row)).deger == 0) continue;
        // Takes from the latest closing first. To reduce by 5 with closings of 3 and then 10 days,
        // the first is deleted and the second becomes 8. Days beyond what was closed are dropped.
        const double closed = -Amount(row, u"ISGUNU"), taken = std::min(days, closed);
        if (taken > 0) ChangeClosing(month, row, closed - taken);
        days -= taken;
    }
}

void MoveClosings(const EmployeeMonth& month, TDateTime exitBefore, TDateTime exit) {
    // A date of 0 means no exit, both before and now.
    if (exitBefore == exit) return;
    if (exitBefore != 0) JoinLeaveAtExit(month, exitBefore);
    for (const TXQuery& row :
         Rows(Sql(u"SELECT * FROM SICIZIN WHERE %1 AND BASTAR>=%2 AND %3", month.ConditionOfEmployee(),
                  SqlDate(month.FirstDay()), Raw(ClosedBy196Condition)))) {
        const TDateTime day = StoredDay(row, u"BASTAR"), end = StoredDay(row, u"BITTAR");
        const CompanyMonth closedIn{YearMonth::Of(day), month.company};
        // Moves the payment with its length: 10 to 17 March becomes 20 to 27 March. If the new
        // exit is in another month or there is none, the closing is deleted and its line
        // corrected. Closings on other days go only if the employee no longer works in their
        // month.
        if (day == exitBefore && closedIn.Contains(exit))
            ExecuteSql(Sql(u"UPDATE SICIZIN SET BASTAR=%1, BITTAR=%2 WHERE %3 AND BASTAR=%4 AND %5", SqlDate(exit),
                           IsDateSet(end) ? SqlValue(SqlDate(exit + end - day)) : SqlValue(Raw(u"NULL"_s)),
                           month.ConditionOfEmployee(), SqlDate(day), Raw(ClosedBy196Condition)));
        else if (day == exitBefore || !WorksIn(closedIn.Employee(month.employee)))
            ChangeClosing(closedIn.Employee(month.employee), row, 0);
    }
    // Without an earlier exit there is no entry on that day to correct.
    if (exitBefore == 0) return;
    // The exit date was corrected or deleted. Leave that the employee lost at the exit has a K entry, or a D entry if
    // another company took it over. Both get the new exit date, unless it is in a later month that isn't closed. Then,
    // or without an exit, the K entry is deleted, so the employee has that leave again.
    const Raw closing{Sql(u"%1 AND BASTAR=%2 AND BITTAR IS NULL", month.ConditionOfEmployee(), SqlDate(exitBefore))};
    // For March and an old exit on 10 March, a new exit on 15 February or 20 March moves the
    // entries, and one on 5 April deletes the K entry.
    const bool isClosed = exit != 0 && (exit < month.FirstDay() || YearMonth::Of(exit) <= YearMonth::Of(exitBefore));
    ExecuteSql(isClosed ? Sql(u"UPDATE SICIZIN SET BASTAR=%1 WHERE %2 AND NEDENKODU IN ('K','D') AND ISGUNU<0",
                              SqlDate(exit), closing)
                        : Sql(u"DELETE FROM SICIZIN WHERE %1 AND NEDENKODU='K'", closing));
}

void SettleClosingAtExit(const EmployeeMonth& month, TDateTime exit) {
    // Earlier months are left alone, and so is an exit of 0.
    if (exit < month.FirstDay()) return;
    const CompanyMonth closedIn{YearMonth::Of(exit), month.company};
    for (const TXQuery& row : Rows(Sql(u"SELECT * FROM SICIZIN WHERE %1 AND BASTAR=%2 AND %3",
                                       month.ConditionOfEmployee(), SqlDate(exit), Raw(ClosedBy196Condition)))) {
        // The balance is read only after this and CountLeaveAfterExit(), so that it reflects what
        // they change.
        SplitLeaveAtExit(month, exit);
        // Leave after the exit counts if the employee returned on the very next day.
        const auto latest = Employments::Of(month).LatestBegunBy(exit + 1);
        if (latest && latest->entry == exit + 1) CountLeaveAfterExit(month, exit);
        const double left = ReadNumber(Sql(u"SELECT BAKIYEIZIN FROM IZINBAKIYE WHERE %1", month.ConditionOfEmployee()));
        // `left` is what remains beside the closing, so both are added: 10 closed and 3 left give
        // 13, 10 closed and -4 left give 6. Below zero, the closing is deleted.
        if (left != 0)
            ChangeClosing(closedIn.Employee(month.employee), row, ZeroIfNegative(left - Amount(row, u"ISGUNU")));
    }
}
