#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// Changes to many employees of a month at once.

struct Assignment {
    QString column;  // in capitals
    QString expression;
};

struct QuickChange {
    YearMonth month;
    QStringList conditions;  // on SICILAYOTR; those who left before the month are never changed
    QList<Assignment> assignments;
};

// Of the cards, and of the month where that has the same field.
void ChangeEmployeeCards(BatchRun& run, const QuickChange& change);
// Of the employee-months; their lines follow a new wage code, wage or net wage.
void ChangeEmployeeMonths(BatchRun& run, const QuickChange& change);

// Of who has agreed on a net, for a month that was made with the gross of another one.
void StoreGrossOfAgreedNet(const EmployeeMonth& month);

// Turns the wages that were agreed in that currency into ours. The select finds employees of the current company.
void ConvertCurrencyWages(BatchRun& run, const QString& employees, int currency, double rate);

// Those of the current company who left in that month or before it.
void DeleteFormerEmployees(BatchRun& run, const YearMonth& last);

struct FormerEmployees {
    int all = 0;
    int leftThisYear = 0;  // the year's declarations still need their payrolls
};
FormerEmployees CountFormerEmployees(const YearMonth& last);
