#pragma once

#include "module/common/months.h"

// Calculates the amounts of an employee month's lines from their values. For items that are defined as net amounts, the
// amount is also stored as the net. `ofItems` is a condition on the lines' items (alias D) that limits the lines.
void RecalculateLines(const EmployeeMonth& month, const QString& wageCode, int Hesaplandi, int Hesaplanacak,
                      const QString& ofItems = u"1=1"_s);

// The condition, in a statement on PUANTAJ, for the employee month's lines whose items meet `ofItems`.
Raw LinesOfItems(const EmployeeMonth& month, const QString& wageCode, const QString& ofItems);
