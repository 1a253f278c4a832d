#pragma once

#include <optional>

#include "module/accounting/account_mappings.h"
#include "module/common/months.h"

// An amount that the clerk wants to distribute over the month's costs.
struct ExtraCost {
    double amount = 0;
    ItemKey expense;      // an earning, an allowance, or one of the employer's items
    ItemKey counterpart;  // a deduction or a liability
};

struct TransferOptions {
    std::optional<YearMonth> difference;  // month whose difference payroll is transferred, if not the current payroll
    QString wageCode;                     // empty for all wage codes
    TDateTime date = 0;                   // the voucher's date
    int user = 99;
    double maxRounding = 0;               // the largest imbalance that is booked as rounding
    bool usesWorkersPremiumBase = false;  // recalculates the employer's premium from the worker's base
    bool currentPartOnly = false;         // without the closed parts of the month
    bool includesMinimumWageSupport = false;
    bool booksProvisionsSeparately = false;
    ExtraCost extra;
};

// Returns the keys of all vouchers that a transfer replaces, its own key last. In "ZPP202505001", the 0 before the
// company counts the closed parts of the month, or the settled differences of a past month. A transfer of the whole
// month also replaces the vouchers of its parts. Accounting stores 50 letters of a key.
QStringList ReplacedRefKeys(const TDataSet& Sirket, const TransferOptions& options);
