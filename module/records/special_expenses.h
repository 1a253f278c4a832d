#pragma once

#include "module/common/months.h"
#include "module/engine/results/report_routines.h"

// What an employee has handed in for the special expense deduction, and what has been set off already.
struct SpecialExpenses {
    QString employee;
    RefundReceipts receipts;
    double balance = 0;
    bool areOfMonth = false;

    // From his row of the month; from his card when he has none.
    static SpecialExpenses Of(const TDataSet& Sicil, const CompanyMonth& month);

    double Refund(const PayrollParameters& P) const { return CalculateTaxRefundForPeriod(P, receipts, employee); }
};

// The employees who may still hand in receipts: those of the company who had not left before the last year.
Raw MayHandInReceipts(const CompanyMonth& month);
