#pragma once

#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_items.h"
#include "module/engine/calculation/calculate_brut2net.h"

// Item numbers of the allowances that the amounts are written into; 0 for none.
struct InsuranceItems {
    int exempt = 0;
    int taxed = 0;
    int gross = 0;           // makes up for what the exempt part still costs the employee
    int sgkLiable = 0;       // free of tax, but not of SGK premiums
    int taxedDeduction = 0;  // a deduction that is free of SGK premiums, but not of tax
};

// Private insurance that the employer pays for an employee is deducted from his pay and given back as allowances: the
// tax-free part, the taxed rest, and what the tax-free part still costs him.
class InsuranceGrossUp {
public:
    InsuranceGrossUp(const TDataSet& SicilAy, const TBordroGlobalQueries& queries, const InsuranceItems& items);

    bool HasPremiums() const { return !premiums_.empty(); }
    // Clears the lines first, so the caller needs a transaction. Returns the exempt amount.
    double Run(bool keepsPetition) const;

private:
    struct Premium {
        double rate = 0;
        double total = 0;
        double sgkLiable = 0;  // the part on which SGK premiums are due
        int item = 0;
    };
    // The part of the premiums that is free of tax, and how much of that is liable to SGK premiums.
    struct Split {
        double exempt = 0;
        double sgkLiable = 0;
    };

    Split SplitPremiums(const puantaj_record& month, const std::vector<InsuranceExemption>& exemptions) const;
    double Entitlement(const puantaj_record& month) const;
    void WriteAllowance(int item, double net, bool keepsPetition = false) const;
    void Update(ItemKey item, const QString& values) const;

    const TDataSet& SicilAy_;
    const TBordroGlobalQueries& queries_;
    const InsuranceItems items_;
    const EmployeeMonth month_;
    std::vector<Premium> premiums_;
};
