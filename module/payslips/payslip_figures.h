#pragma once

#include "module/common/employments.h"
#include "module/engine/incentives/minimum_wage_support.h"
#include "module/engine/results/month_results.h"
#include "module/payslips/payslip.h"
#include "module/payslips/payslip_options.h"

// Works out the payslips of one company and month.
class PayslipFigures {
public:
    // How a summary includes the state's minimum wage support: not at all, as a whole, or in shares by the employees'
    // premiums.
    enum class Support { None, Whole, SharedByPremium };

    PayslipFigures(const CompanyMonth& month, const PayslipOptions& options, Support support = Support::None);

    const PayslipCompany& Company() const { return company_; }
    // Whether the company gets no payslips, because it is in another month than the printed one. If closed months are
    // included, only a company that hasn't reached the printed month is left out.
    bool IsInAnotherMonth() const;
    // Calculates the payslip for a row of SICILAYOTR. Returns nothing if the employee gets none, for example without a
    // payroll in the month.
    std::optional<Payslip> Of(const TDataSet& Sicilayotr);

private:
    void ReadEmployee(Payslip& slip, const TDataSet& row, const TDataSet& month, const Employment& work) const;
    puantaj_record Calculate(const EmployeeMonth& key) const;
    void AddMainPeriod(Payslip& slip, puantaj_record pj, const TDataSet& month) const;
    void AddResearch(Payslip& slip, const puantaj_record& pj, const TDataSet& month) const;
    void ReadItems(Payslip& slip, const EmployeeMonth& key) const;
    void FillPremiums(Payslip& slip, const TDataSet& month) const;
    void AddMinimumWageSupport(Payslip& slip, const TDataSet& row);
    double DailyHours(const QString& wageCode) const;

    const PayslipOptions& options_;
    const CompanyMonth month_;
    const YearMonth paidIn_;
    const MonthResults results_;
    const YearMonth companyMonth_;
    PayslipCompany company_;
    Support sharing_;
    MinimumWageSupport support_;
};
