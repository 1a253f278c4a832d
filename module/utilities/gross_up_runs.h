#pragma once

#include "module/entry/insurance_gross_up.h"
#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// Runs that calculate gross amounts from agreed net amounts.

// Grosses up the lines of these items, each on top of those before it. Where a line has no net, only the clerk knows
// whether its amount is a net or a gross: with `treatsAmountsAsNets` the amount becomes the line's net.
void GrossUpItems(const CompanyRun& company, const std::vector<ItemKey>& items, bool treatsAmountsAsNets);
bool HasAmountsWithoutNet(const SelectedEmployees& employees, const std::vector<ItemKey>& items);
void GrossUpAllLines(const CompanyRun& company);
// Calculates the gross wages of employees with an agreed net wage, and then their lines that are paid by the wage.
void GrossUpWages(const CompanyRun& company);
// Does the same for one employee if his wage is agreed as net.
void GrossUpWageOf(const EmployeeMonth& month);
// Whether the allowances in `items` have amounts that no insurance run has written. GrossUpInsurances would delete
// them.
bool HaveAmountsNotFromInsurance(const SelectedEmployees& employees, const InsuranceItems& items);
void GrossUpInsurances(const CompanyRun& company, const InsuranceItems& items);

// How the difference between the gross wage and the month's normal earnings is added to a payroll line.
struct WageGap {
    ItemKey item;
    bool onlyWholeMonths = true;
    // An amount on a line that isn't a normal earning may already include the difference from an earlier run. Only the
    // clerk knows whether the difference must be added to it.
    bool addsToFilledLines = false;
};
bool HasFilledLines(const SelectedEmployees& employees, ItemKey item);
void CloseWageGaps(const CompanyRun& company, const WageGap& gap);
