#pragma once

#include "module/common/months.h"

// How a family member is related to the employee. After the first child, each further child has the next number.
enum Relation { Spouse = 1, Mother = 2, Father = 3, FirstChild = 4 };

// Writes into the employee's month how many of his children count for the minimum living allowance at its end: those
// under 18, and students under 25.
void RecountAllowanceChildren(const EmployeeMonth& month);
