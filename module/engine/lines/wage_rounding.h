#pragma once

#include "module/common/months.h"

// Each line of days is rounded by itself, so together they can miss the monthly wage by some cents. Adds these cents to
// the first line. A part of a month misses the wage by more and stays as it is. Call this after such lines were
// calculated from the wage. Returns true when an amount was changed.
bool SettleWageRounding(const EmployeeMonth& month);
// Does the same for all employees whose employee-month, with the alias M, meets the condition `ofEmployees`.
bool SettleWageRounding(const CompanyMonth& month, const QString& ofEmployees);
