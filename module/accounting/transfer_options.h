#pragma once

#include <optional>

#include "module/accounting/account_mappings.h"
#include "module/common/months.h"

// An amount that the clerk wants spread over the month's costs.
struct ExtraCost {
    double amount = 0;
    ItemKey expense;      // an earning, an allowance, or one of the employer's items
    ItemKey counterpart;  // a deduction or a liability
};

struct TransferOptions {
    std::optional<YearMonth> difference;  // the month whose difference payroll goes; otherwise the current payroll
    QString wageCode;                     // empty for all
    TDateTime date = 0;                   // of the voucher
    int user = 99;
    double maxRounding = 0;               // the largest imbalance that is booked as rounding
    bool usesWorkersPremiumBase = false;  // the employer's premium is figured anew from the worker's base
    bool currentPartOnly = false;         // without the closed parts of the month
    bool includesMinimumWageSupport = false;
    bool booksProvisionsSeparately = false;
    ExtraCost extra;
};

// What the lines of a transfer are known by in the books: "ZPP202505001", where the 0 before the company counts the
// closed parts of the month, or the settled differences of a past one. A transfer takes the place of those with the
// same key, one of the whole month also of those of its parts. These are all their keys, its own being the last. The
// books keep 50 letters of it.
QStringList ReplacedRefKeys(const TDataSet& Sirket, const TransferOptions& options);
