#pragma once

#include <map>
#include <optional>

#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/results/report_routines.h"

// The month that a company works in, as a report or a form calculates it. For the thread that made it.
class ReportedPayroll {
public:
    explicit ReportedPayroll(const QString& company) : ReportedPayroll(CompanyMonth::Current(company)) {}
    // A past month is for its difference payroll, and isn't calculated here.
    explicit ReportedPayroll(const CompanyMonth& of) : month(of), queries(month) {}

    const CompanyMonth month;
    const TBordroGlobalQueries queries;
    const TDataSet& Row() const { return queries.xqPerGenel(); }

    bool HasLines(const QString& employee) const;
    // The period that is worked on, without the month's earlier ones. All zero for an employee without lines.
    puantaj_record Calculate(const QString& employee) const;
    double RefundOf(const QString& employee, const RefundReceipts& receipts) const;
    // By the brackets of the year and the company's method, before any exemption.
    double TaxOn(double priorBase, double base) const;
};

// The companies of a report's employees. Nothing may change the payroll while it lives.
template <std::derived_from<ReportedPayroll> Payroll>
class PayrollsOfRun {
public:
    // To be asked for each employee anew: it drops what the engine has kept of those before him.
    Payroll& Of(const QString& company) {
        constexpr int employeesAtOnce = 250;
        Payroll& payroll = companies_.try_emplace(company, company).first->second;
        if (std::exchange(last_, &payroll) != &payroll || ++employees_ % employeesAtOnce == 0) unchanged_.emplace();
        return payroll;
    }
    Payroll& Of(const TDataSet& row) { return Of(Text(row, u"ISYERI")); }

private:
    std::map<QString, Payroll> companies_;
    const Payroll* last_ = nullptr;
    int employees_ = 0;
    std::optional<UnchangedPayroll> unchanged_;
};
using ReportedPayrolls = PayrollsOfRun<ReportedPayroll>;
