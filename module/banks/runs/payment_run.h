#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/common/months.h"

// The payment run: a row of BANKA for each employee, with what goes to each of his four accounts. A new run takes the
// place of the last one of its companies, and of that one's archives.

enum class PaymentKind { NetWage, Advance, SavingsInterest, ExpenseRefund, TaxDifference };

// 1 to 4; without one, the first account of the employee that has a number.
using ChosenSlot = std::optional<int>;

struct PaymentRunOptions {
    QString firstCompany, lastCompany;  // both empty: the current one
    PaymentKind kind = PaymentKind::NetWage;
    bool addsEarlierParts = false;  // of the month
    bool excludesRefund = false;    // of the net wage
    std::optional<int> advanceItem;
    ChosenSlot slot;
};

BatchJob PaymentRunJob();
// For the current month.
void CreatePaymentRun(BatchRun& run, const PaymentRunOptions& options);
// Of the current company, with the nets of that month's difference payroll.
void CreateDifferencePaymentRun(BatchRun& run, YearMonth month, ChosenSlot slot);

// Of the current company: its last run is such a one.
bool LastRunPaysDifference();

bool IsArchiveNumberUsed(const QString& number);
// With the accounts as they are now. Raises a warning when there is no run.
void ArchivePaymentRun(const QString& number);
