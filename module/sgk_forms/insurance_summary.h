#pragma once

#include "module/engine/results/premium_document.h"
#include "module/sgk_forms/company_payroll.h"

// Adds up the employee-months of one table of the insurance summary.
class InsuranceSummary {
public:
    explicit InsuranceSummary(char document) : document_(document) {}

    // Over SICILAYOTR; Add takes its rows.
    static QString RowsSql();
    void Add(CompanyPayroll& payroll, const TDataSet& row);
    // With the rates of the last company, and the premiums of the branches.
    PremiumDocBuffers Totals() const;

private:
    const char document_;
    PremiumDocBuffers buffers_;
    const CompanyPayroll* last_ = nullptr;
    QString status_, kind_;  // whose rates hold
};
