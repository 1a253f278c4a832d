#pragma once

#include <array>

#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/selected_employees.h"

// The insured employees of a company's current month, counted by the employment agency's categories.
struct LabourForce {
    enum Group { EmployedBefore, Hired, Left, AtMonthEnd, GroupCount };
    // Categories may overlap: a part-timer may also be in any other category, and the last three may apply to the same
    // employee.
    enum Category { Indefinite, FixedTerm, PartTime, Disabled, ExConvict, TerrorVictim, CategoryCount };

    struct Heads {
        int men = 0;
        int women = 0;
    };
    struct Person {
        QString name, duty, socialStatus, reasonOfLeaving;
    };

    std::array<std::array<Heads, GroupCount>, CategoryCount> counts{};
    Heads underground;
    double partTimeHours = 0;
    std::vector<Person> hired, left;  // empty if `counts` has nobody in the group
};

// Returns the companies that have an insured employee in the selection.
QStringList CompaniesWithInsuredEmployees(const SelectionOf& selection);
// Counts part-timers either as heads or by their hours, where 195 hours are one person.
LabourForce CountLabourForce(CompanyPayroll& payroll, const SelectionOf& selection, bool countsPartTimersAsHeads);
