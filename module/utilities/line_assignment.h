#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// How one payroll line of many employees is filled, or the lines of all their fixed items.
struct LineAssignment {
    enum Source { Value, Amount, Fixed };
    enum Days { PremiumDays, NormalDays, ActualDays, ScriptDays };

    std::optional<ItemKey> item;  // none for all fixed items
    Source source = Value;
    double enteredNumber = 0;  // value or amount; with `days` the number of months
    bool isNet = false;
    std::optional<Days> days;     // days to be counted in place of a typed value
    bool paysCarriedNet = false;  // pays the net that premiums on carried earnings cost the employee
    bool needsWorkDays = false;   // employees without work days get 0
};

void AssignLines(const CompanyRun& company, const LineAssignment& assignment);

// Writes this month's instalments of the debts that `deduction` collects.
void AssignInstalments(const CompanyRun& company, int deduction);
// Writes the compulsory private pension contribution, less what `earlierDeductions` have already collected of it.
void AssignPensionContributions(const CompanyRun& company, int deduction, const QStringList& earlierDeductions);
