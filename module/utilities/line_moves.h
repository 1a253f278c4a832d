#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// Runs that empty, move or copy payroll lines.

// How many employees have lines that ResetLines would empty.
int CountEmployeesToReset(const SelectedEmployees& employees, std::optional<int> kind);
// Empties the month's lines of `kind`, or without one all lines except exemptions.
void ResetLines(const CompanyRun& company, std::optional<int> kind);

// Whether moving would overwrite a line that has a value or an amount.
bool MoveReplacesLines(const SelectedEmployees& employees, ItemKey from, ItemKey to);
// Moves only lines that aren't empty, and only for employees who have a line of the item `to`.
void MoveLines(const CompanyRun& company, ItemKey from, ItemKey to);

struct LineCopy {
    CompanyMonth source;
    std::optional<int> kind;  // none for all
    // Copies the stored amounts, with the wage and the carried values of the source month. Otherwise the amounts are
    // recalculated.
    bool copiesStoredAmounts = false;
};
// How many employees of the month get lines from CopyLines. `numbersSql` selects the chosen employees of the source.
int CountEmployeesToCopy(const CompanyMonth& month, const LineCopy& copy, const Raw& numbersSql);
// Copies the lines to the employees with the same numbers, into the payroll lines that they have now.
void CopyLines(const CompanyRun& company, const LineCopy& copy);
