/*
 * Builds a list of an employee's employments from the history in GIRCIK and the latest one on his
 * card, and answers questions about days and months from it. The list is in the order of the
 * entries, which the searches from the back need. The functions that return Raw put such questions
 * into SQL for many rows at once, without building a list.
 */
#include "module/common/employments.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/unchanged_payroll.h"

namespace {

// Selects the earlier employments. Those without an exit are mistakes and are left out, or days would count twice.
QString EarlierEmploymentsSql(const Raw& employees) {
    return Sql(u"SELECT * FROM GIRCIK WHERE %1 AND CIKISTAR > %2 ORDER BY GIRISTAR", employees,
               SqlDate(EncodeDate(1900, 1, 1)));
}
QString CardsSql(const Raw& employees) {
    return Sql(u"SELECT SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU, AYRILIS_NEDENI FROM SICIL WHERE %1", employees);
}

void AddEmploymentOfCard(Employments& employments, const TDataSet& card) {
    Employment latest = Employment::OfRow(card);
    // A history row that begins with the card's entry or later gives way to the card, or days
    // would count twice. CardsSql doesn't select CALAYRIL_KODU, so that code is carried over from
    // the removed row.
    for (; !employments.empty() && employments.back().entry >= latest.entry; employments.pop_back())
        latest.ministryCode = employments.back().ministryCode;
    employments.push_back(latest);
}

}  // namespace

Employment Employment::OfRow(const TDataSet& row) {
    const auto date = [&row](QStringView column) {
        // Dates that aren't set become 0, so the other methods need to know only one form of
        // "none".
        const TDateTime stored = row.FieldByName(column)->AsDateTime();
        return IsDateSet(stored) ? stored : 0;
    };
    return {date(u"GIRISTAR"), date(u"CIKISTAR"), Text(row, u"AYRILIS_KODU").trimmed(), Text(row, u"AYRILIS_NEDENI"),
            row.FindField(u"CALAYRIL_KODU") ? Text(row, u"CALAYRIL_KODU").trimmed() : QString()};
}

int Employment::DaysIn(YearMonth month) const {
    const TDateTime last = HasEndedBy(month.LastDay()) ? exit : month.LastDay();
    // Both ends count: an entry on 10 March without an exit gives 31 - 10 + 1 = 22 days. An
    // employment outside the month would come out negative or zero, and gives 0.
    return std::max(int(last - std::max(entry, month.FirstDay())) + 1, 0);
}

Employments Employments::Of(const EmployeeMonth& employee) {
    Employments his;
    for (const TXQuery& row : RowsOf(employee.employee, EarlierEmploymentsSql(employee.ConditionOfEmployee())))
        his.push_back(Employment::OfRow(row));
    for (const TXQuery& card : RowsOf(employee.employee, CardsSql(employee.ConditionOfEmployee())))
        AddEmploymentOfCard(his, card);
    return his;
}

QHash<QString, Employments> Employments::OfCompany(const QString& company) {
    const Raw employees{Sql(u"ISYERI = %1", company)};
    QHash<QString, Employments> all;
    // The rows are ordered by entry over the whole company, so each employee's list is in order
    // too. Both loops must use the same key, or a card would start a second list.
    for (const TXQuery& row : Rows(EarlierEmploymentsSql(employees)))
        all[DatabaseKey(Text(row, u"SICILNO"))].push_back(Employment::OfRow(row));
    for (const TXQuery& card : Rows(CardsSql(employees)))
        AddEmploymentOfCard(all[DatabaseKey(Text(card, u"SICILNO"))], card);
    return all;
}

std::optional<Employment> Employments::LatestBegunBy(TDateTime day) const {
    const auto found = std::find_if(rbegin(), rend(), [=](const Employment& each) { return each.entry <= day; });
    return found == rend() ? std::nullopt : std::optional(*found);
}

std::optional<Employment> Employments::LastEntryIn(YearMonth month) const {
    const auto latest = LatestBegunBy(month.LastDay());
    return latest && month.Contains(latest->entry) ? latest : std::nullopt;
}

std::optional<Employment> Employments::LastExitIn(YearMonth month) const {
    // Unlike EndIn, this finds an exit on 5 March even if he is back on the 20th.
    const auto found =
        std::find_if(rbegin(), rend(), [=](const Employment& each) { return month.Contains(each.exit); });
    return found == rend() ? std::nullopt : std::optional(*found);
}

bool Employments::EndIn(YearMonth month) const {
    const auto latest = LatestBegunBy(month.LastDay());
    return latest && month.Contains(latest->exit);
}

int Employments::DaysIn(YearMonth month) const {
    int days = 0;
    // Who has long been employed, leaves on 5 March and returns on the 20th gets 5 + 12 = 17 days.
    for (const Employment& each : *this) days += each.DaysIn(month);
    return days;
}

TDateTime Employments::FirstDayAfterLeave(TDateTime leave, TDateTime back) const {
    const auto work = LatestBegunBy(leave);
    // For a leave from 10 March with the return on the 25th, an exit on the 20th gives 21 March,
    // and an exit on the 31st leaves it at the 25th.
    return work && work->exit > 0 && (work->exit < leave || work->exit < back) ? work->exit + 1 : back;
}

Raw HasNotLeftBefore(const Raw& day, QStringView exitColumn) {
    // An exit on the day itself counts as not having left before it. NULL and dates up to 1
    // January 1900 both stand for no exit.
    return {
        Sql(u"(%1 IS NULL OR %1 <= %2 OR %1 >= %3)", Raw(exitColumn.toString()), SqlDate(EncodeDate(1900, 1, 1)), day)};
}

Raw HasNotLeftBefore(TDateTime day, QStringView exitColumn) {
    return HasNotLeftBefore(Raw(Sql(u"%1", SqlDate(day))), exitColumn);
}

bool WorksIn(const EmployeeMonth& month) { return Employments::Of(month).DaysIn(month) > 0; }

Raw WorksIn(const QString& rows, YearMonth month) { return WorksIn(rows, month, month); }

Raw WorksIn(const QString& rows, YearMonth first, YearMonth last) {
    return WorksBetween(rows, first.FirstDay(), last.LastDay());
}

Raw WorksBetween(const QString& rows, TDateTime first, TDateTime last) {
    const Raw from{Sql(u"%1", SqlDate(first))}, to{Sql(u"%1", SqlDate(last))};
    // The outer rows need ISYERI and SICILNO, and their name must be neither E nor G, which the
    // inner selects use.
    return {
        Sql(u"(EXISTS (SELECT E.SICILNO FROM SICIL E WHERE E.ISYERI = %1.ISYERI AND E.SICILNO = %1.SICILNO AND "
            "(E.GIRISTAR IS NULL OR E.GIRISTAR <= %2) AND %3) OR %4)",
            Raw(rows), to, HasNotLeftBefore(from, u"E.CIKISTAR"), HadEmploymentCondition(rows, from, to))};
}

// Two periods overlap when each has begun by the end of the other. A history row whose exit is
// NULL doesn't match.
Raw HadEmploymentCondition(const QString& rows, const Raw& first, const Raw& last) {
    return {
        Sql(u"EXISTS (SELECT G.SICILNO FROM GIRCIK G WHERE G.ISYERI = %1.ISYERI AND G.SICILNO = %1.SICILNO AND "
            "G.GIRISTAR <= %3 AND G.CIKISTAR >= %2)",
            Raw(rows), first, last)};
}
