#pragma once

#include "module/common/months.h"

// From this year on the minimum wage is exempt from income and stamp tax. This replaces the living allowance.
constexpr int FirstYearOfExemptMinimumWage = 2022;

// Marks the given rows of the month as exempt where they have no mark yet. Employees who are marked as excluded stay
// so.
void ExemptMinimumWage(const YearMonth& month, const Raw& employeeMonths);
