#pragma once

#include <QHash>
#include <optional>

#include "module/common/months.h"

// From an entry to its exit.
struct Employment {
    TDateTime entry = 0, exit = 0;  // exit 0 while it lasts
    QString reasonCode, reason;
    QString ministryCode;  // the labour ministry has reasons of its own

    static Employment OfRow(const TDataSet& row);  // SICIL or GIRCIK

    bool HasEndedBy(TDateTime day) const { return exit > 0 && exit <= day; }
    int DaysIn(YearMonth month) const;  // by the calendar
};

// Of one person in one company, the earliest first: the latest as his card has it, those before from the history.
struct Employments : std::vector<Employment> {
    static Employments Of(const EmployeeMonth& employee);
    // Reads once for all of them, by the DatabaseKey of each number.
    static QHash<QString, Employments> OfCompany(const QString& company);

    std::optional<Employment> LatestBegunBy(TDateTime day) const;
    std::optional<Employment> LastEntryIn(YearMonth month) const;
    std::optional<Employment> LastExitIn(YearMonth month) const;
    bool EndIn(YearMonth month) const;  // he leaves, and isn't back in it
    int DaysIn(YearMonth month) const;
    // Who has left isn't on leave any more, though it may have been entered for longer. That day is the day after his
    // exit then.
    TDateTime FirstDayAfterLeave(TDateTime leave, TDateTime back) const;
};

// Whether he is employed on one day of it at least. Whatever writes, prints, pays or declares a month asks this: who
// has left may still have a row in it, and who was recorded ahead has one before he comes.
bool WorksIn(const EmployeeMonth& month);
// The same for a statement over rows that have ISYERI and SICILNO, by the name that they have there.
Raw WorksIn(const QString& rows, YearMonth month);
Raw WorksIn(const QString& rows, YearMonth first, YearMonth last);
// Whether he was by an employment that has ended. The days stand as they do in SQL.
Raw HadEmploymentCondition(const QString& rows, const Raw& first, const Raw& last);
