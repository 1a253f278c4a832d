#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// Runs that empty, move or copy payroll lines as they are.

// Of one kind, or without one of all but the exemptions.
void ResetLines(const CompanyRun& company, std::optional<int> kind);

// Whether the move puts one figure in the place of another.
bool MoveReplacesLines(const SelectedEmployees& employees, ItemKey from, ItemKey to);
// Only a line that holds something is moved, and only where there is a line to take it.
void MoveLines(const CompanyRun& company, ItemKey from, ItemKey to);

struct LineCopy {
    CompanyMonth source;
    std::optional<int> kind;  // none for all
    // With the wage and the carried values of that month; otherwise the amounts are calculated anew.
    bool copiesStoredAmounts = false;
};
// Into the lines that the employees of the same numbers have now.
void CopyLines(const CompanyRun& company, const LineCopy& copy);
