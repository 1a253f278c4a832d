#pragma once

#include "module/common/months.h"
#include "module/common/payroll_settings.h"

// Raises a warning when the user lacks the right. A run that needs payroll lines to change calls this first, since the
// engine would silently leave them unchanged.
void DemandRight(ChangeKind kind, const CompanyMonth& month);
