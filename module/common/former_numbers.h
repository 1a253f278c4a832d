#pragma once

#include "module/common/months.h"

// For a number without a card: whether it still stands in another person's employment history. The next employee with
// this number would share that person's service. `newOwner` is the employee who is to get the number, if he has a card
// already; his own history doesn't count.
bool IsInHistoryOfAnother(const EmployeeMonth& number, const EmployeeMonth& newOwner = {});
QString FormerNumberWarning(const QString& number);
