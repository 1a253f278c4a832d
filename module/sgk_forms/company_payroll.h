#pragma once

#include "module/common/employments.h"
#include "module/engine/results/month_results.h"

// What the institution's forms ask about a company's employees besides their pay. Each table is read once, when it is
// first needed.
class CompanyPayroll : public MonthResults {
public:
    using MonthResults::MonthResults;

    // Where no reason was typed, it is the name of its code.
    Employments EmploymentsOf(const QString& employee);

private:
    std::optional<QHash<QString, Employments>> employments_;
};
using CompanyPayrolls = ResultsByCompany<CompanyPayroll>;
