#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// The items of a provision without a stored definition. The accrued amount is deducted again, so the net pay stays the
// same. An employee who lacks one of the two lines gets neither.
struct ProvisionItems {
    ItemKey payment;  // the item for which the provision is made
    ItemKey provision;
    ItemKey deduction;
};

// Accrues what the item `payment` would pay for the employee's days of the month: for those in the mine, or for all
// others.
void AccrueByDays(const CompanyRun& company, const ProvisionItems& items, bool ofMiningDays);
// Accrues the difference between this month's payment and the provisions made since `firstMonth`.
void AccrueDifferences(const CompanyRun& company, const ProvisionItems& items, ItemKey differenceItem,
                       YearMonth firstMonth);
