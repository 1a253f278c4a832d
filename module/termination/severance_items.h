#pragma once

#include "module/common/months.h"

class BatchRun;

// An earning or allowance that counts in the severance wage. All is of the current company and its month.
struct SeveranceItem {
    int kind = 1;
    int number = 0;

    static SeveranceItem OfRow(const TDataSet& row);
    Raw Condition() const;
    std::optional<QString> Name() const;
};

// The yearly amounts of all who have that wage code follow the item's stored definition, or go with it.
void CalculateItemAmounts(const QString& wageCode, const SeveranceItem& item);
void DeleteItemAmounts(const QString& wageCode, const SeveranceItem& item);

// What is paid in fixed amounts, such as a bonus, may count by what the last twelve months have paid.
bool IsFixedAmount(const QString& employee, const SeveranceItem& item);
double PaidInTwelveMonths(const QString& employee, const SeveranceItem& item);
// For all such items of all employees; one that was never paid keeps its amount.
void TakeAmountsFromPayroll(BatchRun& run);
