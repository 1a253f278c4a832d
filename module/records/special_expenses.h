#pragma once

#include "module/common/months.h"
#include "module/engine/results/report_routines.h"

// The receipts that an employee has handed in for the special expense deduction, and what has already been set off.
struct SpecialExpenses {
    QString employee;
    RefundReceipts receipts;
    double balance = 0;
    bool areOfMonth = false;

    // Reads the employee month, or the card when the employee has no such month.
    static SpecialExpenses Of(const TDataSet& Sicil, const CompanyMonth& month);

    double Refund(const PayrollParameters& P) const { return CalculateTaxRefundForPeriod(P, receipts, employee); }
};

// The condition for employees who may still hand in receipts: those of the company who hadn't left before last year
// began.
Raw MayHandInReceipts(const CompanyMonth& month);
