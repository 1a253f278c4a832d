#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// Provisions without a stored definition. What is accrued is deducted again, so that the net pay stays: who lacks one
// of the two lines gets neither.
struct ProvisionItems {
    ItemKey payment;  // that is provided for
    ItemKey provision;
    ItemKey deduction;
};

// What the paid item would come to for the employee's days of the month: those in the mine, or all others.
void AccrueByDays(const CompanyRun& company, const ProvisionItems& items, bool ofMiningDays);
// What is paid in this month beyond what has been accrued since that one.
void AccrueDifferences(const CompanyRun& company, const ProvisionItems& items, ItemKey differenceItem,
                       YearMonth firstMonth);
