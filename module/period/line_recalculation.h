#pragma once

#include "module/common/months.h"

// Calculates the amounts of an employee-month's lines from their values. Where the item says so, the net is the amount.
// `ofItems` narrows them by a condition on their item, D.
void RecalculateLines(const EmployeeMonth& month, const QString& wageCode, int Hesaplandi, int Hesaplanacak,
                      const QString& ofItems = u"1=1"_s);

// The condition for those lines, in a statement on PUANTAJ.
Raw LinesOfItems(const EmployeeMonth& month, const QString& wageCode, const QString& ofItems);
