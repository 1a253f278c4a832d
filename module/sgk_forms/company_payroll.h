#pragma once

#include <QHash>
#include <map>
#include <optional>

#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/puantaj_record.h"

// From an entry to its exit.
struct InsuredSpell {
    TDateTime entry = 0;
    TDateTime exit = 0;  // 0 while it lasts
    QString reasonCode, reason;
    QString ministryCode;  // the labour ministry has reasons of its own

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

// A company's current month, and what the institution's forms ask about its employees. Each table is read once, when it
// is first needed.
class CompanyPayroll {
public:
    explicit CompanyPayroll(const QString& company) : CompanyPayroll(CompanyMonth::Current(company)) {}
    // A past month is for its difference payroll, and isn't calculated here.
    explicit CompanyPayroll(const CompanyMonth& month) : Month(month), queries_(Month) {}

    const CompanyMonth Month;
    const TDataSet& Company() const { return queries_.xqPerGenel(); }
    const TDataSet& Glob() const { return queries_.Glob(); }
    PayrollParameters Parameters() const { return queries_.Parameters(); }

    // The open period; nothing for an employee without lines.
    std::optional<puantaj_record> Calculate(const QString& employee) const;
    const InsuredSpells& EmploymentsOf(const QString& employee);
    ClosedPeriods ClosedPeriodsOf(const QString& employee);

private:
    const TBordroGlobalQueries queries_;
    std::optional<QHash<QString, InsuredSpells>> employments_;
    std::optional<QHash<QString, ClosedPeriods>> closedPeriods_;
};

// Those of a run over several companies.
class CompanyPayrolls {
public:
    CompanyPayroll& Of(const QString& company) { return all_.try_emplace(company, company).first->second; }
    CompanyPayroll& Of(const TDataSet& row) { return Of(Text(row, u"ISYERI")); }

private:
    const UnchangedPayroll unchanged_;
    std::map<QString, CompanyPayroll> all_;
};
