#pragma once

#include "module/common/months.h"

// How a member of the family is related to the employee; children follow, each with a number of his own.
enum Relation { Spouse = 1, Mother = 2, Father = 3, FirstChild = 4 };

// Writes into the employee's month how many of his children count for the minimum living allowance at its end: those
// under 18, and students under 25.
void RecountAllowanceChildren(const EmployeeMonth& month);
