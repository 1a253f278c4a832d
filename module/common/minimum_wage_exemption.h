#pragma once

#include "module/common/months.h"

// From then on the minimum wage is free of income and stamp tax, in place of the living allowance.
constexpr int FirstYearOfExemptMinimumWage = 2022;

// Whoever has no mark for it in those rows of the month gets one. Who is marked as left out stays so.
void ExemptMinimumWage(const YearMonth& month, const Raw& employeeMonths);
