#pragma once

#include <QHash>
#include <optional>

#include "module/engine/results/reported_payroll.h"

// From an entry to its exit.
struct InsuredSpell {
    TDateTime entry = 0;
    TDateTime exit = 0;          // 0 while it lasts
    QString reasonCode, reason;  // the code's name where none was typed
    QString ministryCode;        // the labour ministry has reasons of its own

    bool HasEndedBy(TDateTime day) const { return exit > 0 && exit <= day; }
};

// Of one employee, the earliest first. Null where there is none.
struct InsuredSpells : std::vector<InsuredSpell> {
    const InsuredSpell* LatestBegunBy(TDateTime day) const;
    const InsuredSpell* LastEntryIn(YearMonth month) const;
    const InsuredSpell* LastExitIn(YearMonth month) const;
};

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

    const InsuredSpells& EmploymentsOf(const QString& employee);
    ClosedPeriods ClosedPeriodsOf(const QString& employee);

private:
    std::optional<QHash<QString, InsuredSpells>> employments_;
    std::optional<QHash<QString, ClosedPeriods>> closedPeriods_;
};
using CompanyPayrolls = PayrollsOfRun<CompanyPayroll>;
