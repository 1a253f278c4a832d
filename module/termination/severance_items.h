#pragma once

#include "module/common/payroll_items.h"

class BatchRun;

// The earnings and allowances that count in the severance wage. All functions work on the current company and its
// month.

// These two recalculate or delete the item's yearly amounts for all employees who have that wage code.
void CalculateItemAmounts(const QString& wageCode, ItemKey item);
void DeleteItemAmounts(const QString& wageCode, ItemKey item);

// An item that pays fixed amounts, such as a bonus, may count with what it has paid in the last twelve months.
bool IsFixedAmount(const QString& employee, ItemKey item);
double PaidInTwelveMonths(const QString& employee, ItemKey item);
// For each such item of each employee, stores what it has paid in the last twelve months. An item that has paid nothing
// keeps its amount.
void CopyAmountsFromPayroll(BatchRun& run);
