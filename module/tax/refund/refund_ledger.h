#pragma once

#include <array>
#include <map>

#include "module/common/months.h"
#include "module/engine/results/report_routines.h"

// What is stored of an employee's refund in a company's current month.
struct RefundAccount {
    RefundReceipts receipts;
    double KalanInd = 0;                      // settled in the year, the earlier periods of this month included
    double refundOfParts = 0;                 // offset in those periods
    double stampTaxOfParts = 0;               // and the stamp tax on it
    bool hasMonth = false;                    // otherwise the values are those of his card
    std::array<double, 13> refundsByMonth{};  // by month of the year, over all periods

    double SettledBeforeMonth() const { return KalanInd - refundOfParts; }
};

// The accounts of all employees of a company.
class RefundLedger {
public:
    explicit RefundLedger(const CompanyMonth& current);
    RefundAccount Of(const QString& employee) const;  // all 0 for an unknown one

private:
    std::map<QString, RefundAccount> accounts_;
};
