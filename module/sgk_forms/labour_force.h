#pragma once

#include <array>

#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/selected_employees.h"

// The insured of a company's current month, as the employment agency counts them.
struct LabourForce {
    enum Group { EmployedBefore, Hired, Left, AtMonthEnd, GroupCount };
    // A part-timer stands in one of the first two as well; the last three may overlap.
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
    std::vector<Person> hired, left;  // none while nobody of the group is counted
};

// Those that have an insured employee in the selection.
QStringList CompaniesWithInsuredEmployees(const SelectionOf& selection);
// Part-timers count by their heads, or else as one for each 195 hours.
LabourForce CountLabourForce(CompanyPayroll& payroll, const SelectionOf& selection, bool countsPartTimersAsHeads);
