#pragma once

#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"

// Gives the employees that fixed item, or without one changes all that they have. Its net is not used.
void SetFixedItems(const CompanyRun& company, std::optional<ItemKey> item, const LineAmounts& amounts);
