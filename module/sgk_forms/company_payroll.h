#pragma once

#include "module/common/employments.h"
#include "module/engine/results/reported_payroll.h"

// The sums of the periods of the current month that are closed already.
struct ClosedPeriods {
    double days = 0;  // with leave
    double leaveDays = 0;
    double base = 0;  // the employer's, of which wage and bonus
    double wage = 0;
    double bonus = 0;
    double miningDays = 0;
};

// What the institution's forms ask about a company's employees besides their pay. Each table is read once, when it is
// first needed.
class CompanyPayroll : public ReportedPayroll {
public:
    using ReportedPayroll::ReportedPayroll;

    // Where no reason was typed, it is the name of its code.
    Employments EmploymentsOf(const QString& employee);
    ClosedPeriods ClosedPeriodsOf(const QString& employee);

private:
    std::optional<QHash<QString, Employments>> employments_;
    std::optional<QHash<QString, ClosedPeriods>> closedPeriods_;
};
using CompanyPayrolls = PayrollsOfRun<CompanyPayroll>;
