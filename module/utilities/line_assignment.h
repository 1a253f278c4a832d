#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// How one payroll line of many employees is filled, or all lines for which they have a fixed item.
struct LineAssignment {
    enum Source { Value, Amount, Fixed };
    enum Days { PremiumDays, NormalDays, ActualDays, ScriptDays };

    std::optional<ItemKey> item;  // none for all fixed items
    Source source = Value;
    double enteredNumber = 0;  // with days, of how many months they are counted
    bool isNet = false;
    std::optional<Days> days;     // in place of the figure
    bool paysCarriedNet = false;  // likewise: what premium bases carried from earlier months cost him
    bool needsWorkDays = false;   // who has none gets 0
};

void AssignLines(const CompanyRun& company, const LineAssignment& assignment);

// This month's instalments of the debts that are taken by that deduction.
void AssignInstalments(const CompanyRun& company, int deduction);
// The compulsory private pension, less what the other deductions have collected of it.
void AssignPensionContributions(const CompanyRun& company, int deduction, const QStringList& earlierDeductions);
