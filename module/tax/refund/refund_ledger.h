#pragma once

#include <array>
#include <map>

#include "module/common/months.h"
#include "module/engine/results/report_routines.h"

// The stored data about an employee's tax refund, as of the company's current month.
struct RefundAccount {
    RefundReceipts receipts;
    double KalanInd = 0;                      // refund settled in the year, including closed parts of this month
    double refundOfParts = 0;                 // refund offset against tax in closed parts of this month
    double stampTaxOfParts = 0;               // the stamp tax on that refund
    bool hasMonth = false;                    // the values are from his month; otherwise from his card
    std::array<double, 13> refundsByMonth{};  // offset refund by month of the year (from 1), over all parts

    double SettledBeforeMonth() const { return KalanInd - refundOfParts; }
};

// The accounts of all employees of a company.
class RefundLedger {
public:
    explicit RefundLedger(const CompanyMonth& current);
    RefundAccount Of(const QString& employee) const;  // all 0 if the employee is unknown

private:
    std::map<QString, RefundAccount> accounts_;
};
