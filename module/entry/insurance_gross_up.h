#pragma once

#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_items.h"
#include "module/engine/calculation/calculate_brut2net.h"

// Numbers of allowances; 0 for one that is not used.
struct InsuranceItems {
    int exempt = 0;
    int taxed = 0;
    int gross = 0;           // pays what the exempt part costs him all the same
    int sgkLiable = 0;       // free of tax, but not of social security
    int taxedDeduction = 0;  // a deduction that is free of social security alone
};

// Private insurance that the employer pays for an employee is deducted from his pay and given back as allowances: the
// part that is free of tax, the taxed rest, and the gross of the free part.
class InsuranceGrossUp {
public:
    InsuranceGrossUp(const TDataSet& SicilAy, const TBordroGlobalQueries& queries, const InsuranceItems& items);

    bool HasPremiums() const { return !premiums_.empty(); }
    // Empties the lines first, so it belongs in a transaction. Answers with the exempt amount.
    double Run(bool keepsPetition) const;

private:
    struct Premium {
        double rate = 0;
        double total = 0;
        double sgkLiable = 0;  // of which social security is due
        int item = 0;
    };
    // What of the premiums is paid free of tax, and of that with social security.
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
