#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/common/months.h"

// The payment run has a row in BANKA for each employee, with the amounts for his four accounts. Creating a new run
// deletes the previous one of the same companies, and their archived runs.

enum class PaymentKind { NetWage, Advance, SavingsInterest, ExpenseRefund, TaxDifference };

// The account to pay, from 1 to 4. Without a choice, an employee is paid to his first account that has a number, or
// else to the first one with an IBAN.
using ChosenSlot = std::optional<int>;

struct PaymentRunOptions {
    QString firstCompany, lastCompany;  // both empty for the current company
    PaymentKind kind = PaymentKind::NetWage;
    bool addsEarlierParts = false;  // also pays the closed parts of the month
    bool excludesRefund = false;    // pays the net wage without the expense refund
    std::optional<int> advanceItem;
    ChosenSlot slot;
};

BatchJob PaymentRunJob();
// Creates the payment run of the current month.
void CreatePaymentRun(BatchRun& run, const PaymentRunOptions& options);
// Creates a run for the current company that pays the nets of the difference payroll of `month`.
void CreateDifferencePaymentRun(BatchRun& run, YearMonth month, ChosenSlot slot);

// Whether the current company's last run pays a difference payroll.
bool LastRunPaysDifference();

bool IsArchiveNumberUsed(const QString& number);
// Stores a copy of the current company's run, with the accounts that are on the cards now. Raises a warning if there is
// no run.
void ArchivePaymentRun(const QString& number);
