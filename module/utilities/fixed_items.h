#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// How many of these employees of the current company have fixed items.
int CountFixedItemOwners(const SelectedEmployees& employees);
// Gives the selected employees the fixed item `item`, or without one changes all fixed items that they have. The net in
// `amounts` is not used.
void SetFixedItems(const CompanyRun& company, std::optional<ItemKey> item, const LineAmounts& amounts);
