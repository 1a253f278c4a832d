#pragma once

#include "module/common/employments.h"
#include "module/engine/results/month_results.h"

// The payroll results of a company, and what SGK's forms also need to know about its employees. Each table is read
// once, when it is first needed.
class CompanyPayroll : public MonthResults {
public:
    using MonthResults::MonthResults;

    // If no reason was entered for an exit, `reason` is the name of its code.
    Employments EmploymentsOf(const QString& employee);

private:
    std::optional<QHash<QString, Employments>> employments_;
};
using CompanyPayrolls = ResultsByCompany<CompanyPayroll>;
