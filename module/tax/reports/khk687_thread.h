#pragma once

#include "module/engine/results/month_results.h"
#include "module/tax/tax_report_thread.h"

// Calculates the income tax that decree-law 687 remits for each company's employees.
class TKHK687Thread : public TTaxReportThread {
public:
    TKHK687Thread(TRaporForm& form, YearMonth period);

protected:
    struct Remission {
        double sgkGun = 0;
        // Wage, base of the tax, tax, tax on the minimum wage, living allowance, and what is remitted; each rounded.
        std::array<double, 6> amounts{};
    };

    // Called only for companies that have an employee in the list.
    virtual void BeginCompany() = 0;
    virtual void AddEmployee(const TXQuery& employee, const Remission& remission) = 0;
    virtual void EndCompany(const QString& company) = 0;

    QString MonthText() const;
    // Counts the company's insured employees in the user's selection, with or without this remission.
    int CountInsuredEmployees(const QString& company) const;

    void BuildReport() override;

private:
    bool IsListed(const MonthResults& payroll) const;
    void WriteCompanyHeading(const TDataSet& company);

    const YearMonth period_;
    const bool isHeadOffice_;
};
