#pragma once

#include "module/engine/results/premium_document.h"
#include "module/sgk_forms/company_payroll.h"

// Adds up the employee-months of one table of the insurance summary.
class InsuranceSummary {
public:
    explicit InsuranceSummary(char document) : document_(document) {}

    // Selects the rows for Add from SICILAYOTR.
    static QString RowsSql();
    void Add(CompanyPayroll& payroll, const TDataSet& row);
    // Returns the totals with the premiums of each insurance branch, at the rates of the company that was added last.
    PremiumDocBuffers Totals() const;

private:
    const char document_;
    PremiumDocBuffers buffers_;
    const CompanyPayroll* last_ = nullptr;
    QString status_, kind_;  // of the employee whose premium rates are used
};
