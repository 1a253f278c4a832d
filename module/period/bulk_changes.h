#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// Changes to many employees of a month at once.

struct Assignment {
    QString column;  // in capital letters
    QString expression;
};

struct QuickChange {
    YearMonth month;
    QStringList conditions;  // conditions on SICILAYOTR; employees who left before the month are never changed
    QList<Assignment> assignments;
};

// Changes the employees' cards, and their employee months where these have the same column.
void ChangeEmployeeCards(BatchRun& run, const QuickChange& change);
// Counts the employees who would lose values in their payroll lines, because a new wage code creates the lines again.
int CountEmployeesLosingLines(const QuickChange& change);
// Changes the employee months, and updates their payroll lines after a new wage code, wage kind, wage or net wage.
void ChangeEmployeeMonths(BatchRun& run, const QuickChange& change);

// Converts the wages agreed in `currency` to liras at `rate`. `employees` is a SELECT of the current company's
// employees.
void ConvertCurrencyWages(BatchRun& run, const QString& employees, int currency, double rate);

// Deletes employees of the current company who left in the month `last` or earlier.
void DeleteFormerEmployees(BatchRun& run, const YearMonth& last);

struct FormerEmployees {
    int all = 0;
    int leftThisYear = 0;  // their payrolls are still needed for the year's declarations
};
FormerEmployees CountFormerEmployees(const YearMonth& last);
