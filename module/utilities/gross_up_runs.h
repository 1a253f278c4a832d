#pragma once

#include "module/entry/insurance_gross_up.h"
#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// Runs that make gross amounts of what was agreed as net.

// The lines of these items, one on top of the other. A line without a net has it in its amount, and keeps it as its
// net; or it has a gross, as its wage and most allowances are. Only the clerk knows.
void GrossUpItems(const CompanyRun& company, const std::vector<ItemKey>& items, bool treatsAmountsAsNets);
bool HasAmountsWithoutNet(const SelectedEmployees& employees, const std::vector<ItemKey>& items);
void GrossUpAllLines(const CompanyRun& company);
// The wages that are agreed as net, and then the lines that follow from them.
void GrossUpWages(const CompanyRun& company);
// The same for one employee, if his is agreed as net.
void GrossUpWageOf(const EmployeeMonth& month);
// Whether the allowances of an insurance hold what it hasn't written: the run empties them for everybody.
bool HaveAmountsNotFromInsurance(const SelectedEmployees& employees, const InsuranceItems& items);
void GrossUpInsurances(const CompanyRun& company, const InsuranceItems& items);

// What the month's normal earnings lack of the agreed gross wage is added to a line.
struct WageGap {
    ItemKey item;
    bool onlyWholeMonths = true;
    // A line that doesn't count as normal earnings leaves the gap open, so nothing tells whether its amount holds the
    // gap already. Only the clerk knows.
    bool addsToFilledLines = false;
};
bool HasFilledLines(const SelectedEmployees& employees, ItemKey item);
void CloseWageGaps(const CompanyRun& company, const WageGap& gap);
