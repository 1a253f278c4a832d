#pragma once

#include "module/common/payroll_items.h"

class BatchRun;

// Earnings and allowances that count in the severance wage. All is of the current company and its month.

// The yearly amounts of all who have that wage code follow the item's stored definition, or go with it.
void CalculateItemAmounts(const QString& wageCode, ItemKey item);
void DeleteItemAmounts(const QString& wageCode, ItemKey item);

// What is paid in fixed amounts, such as a bonus, may count by what the last twelve months have paid.
bool IsFixedAmount(const QString& employee, ItemKey item);
double PaidInTwelveMonths(const QString& employee, ItemKey item);
// For all such items of all employees; one that was never paid keeps its amount.
void CopyAmountsFromPayroll(BatchRun& run);
