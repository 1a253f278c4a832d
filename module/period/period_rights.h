#pragma once

#include "module/common/months.h"
#include "module/common/payroll_settings.h"

// The engine leaves lines as they are where the user lacks a right. A run that depends on them raises a warning first.
void DemandRight(ChangeKind kind, const CompanyMonth& month);
