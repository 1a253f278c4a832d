#pragma once

#include "module/common/months.h"
#include "module/common/payroll_settings.h"
#include "framework/data/user_rights.h"

// For a program that admits whoever may change or insert: the one of the two that the user has.
UserOperation ChangeOrInsertRight();

// The engine leaves lines as they are where the user lacks a right. A run that depends on them raises a warning first.
void DemandRight(ChangeKind kind, const YearMonth& month);
