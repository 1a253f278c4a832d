#pragma once

#include <QHash>
#include <optional>

#include "module/common/months.h"

// An employee's time in a company, from an entry to its exit.
struct Employment {
    TDateTime entry = 0, exit = 0;  // exit is 0 while the employment lasts
    QString reasonCode, reason;
    QString ministryCode;  // exit reason by the labour ministry's own codes

    static Employment OfRow(const TDataSet& row);  // a row of SICIL or GIRCIK

    bool HasEndedBy(TDateTime day) const { return exit > 0 && exit <= day; }
    int DaysIn(YearMonth month) const;  // calendar days
};

// All employments of one employee in one company, the earliest first. The latest comes from his card, the others from
// the entry and exit history.
struct Employments : std::vector<Employment> {
    static Employments Of(const EmployeeMonth& employee);
    // Reads all employees of the company at once. The keys are their numbers as DatabaseKey writes them.
    static QHash<QString, Employments> OfCompany(const QString& company);

    std::optional<Employment> LatestBegunBy(TDateTime day) const;
    std::optional<Employment> LastEntryIn(YearMonth month) const;
    std::optional<Employment> LastExitIn(YearMonth month) const;
    bool EndIn(YearMonth month) const;  // the employee leaves in that month and doesn't return in it
    int DaysIn(YearMonth month) const;
    // The first day after the leave: `back`, or the day after the employee's exit if he left earlier. The leave may
    // have been entered for longer.
    TDateTime FirstDayAfterLeave(TDateTime leave, TDateTime back) const;
};

// An SQL condition for rows of SICIL and GIRCIK: whether the employee hasn't left before `day`. Some customers'
// databases hold 1 January 1900 or an earlier day for an empty exit date, so such a date counts as no exit.
Raw HasNotLeftBefore(const Raw& day, QStringView exitColumn = u"CIKISTAR");  // `day` is an SQL expression
Raw HasNotLeftBefore(TDateTime day, QStringView exitColumn = u"CIKISTAR");

// Whether the employee is employed on at least one day of the month. Check this before writing, printing, paying or
// declaring a month: an employee who has left may still have a row in it, and one who was entered in advance has a row
// before he starts.
bool WorksIn(const EmployeeMonth& month);
// The same as an SQL condition. `rows` is the table or alias in the statement; it has ISYERI and SICILNO.
Raw WorksIn(const QString& rows, YearMonth month);
Raw WorksIn(const QString& rows, YearMonth first, YearMonth last);
Raw WorksBetween(const QString& rows, TDateTime first, TDateTime last);
// An SQL condition: whether the employee has an ended employment that overlaps the days from `first` to `last`. Both
// days are SQL expressions.
Raw HadEmploymentCondition(const QString& rows, const Raw& first, const Raw& last);
