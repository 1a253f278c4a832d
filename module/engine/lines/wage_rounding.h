#pragma once

#include "module/common/months.h"

// Each line of days is rounded by itself, so that together they can miss a monthly wage by a cent. Where they do, the
// first of them takes the leftover; a part of a month, which misses it by more, stays as it is. Call it after such
// lines were calculated from the wage. True when an amount was changed.
bool SettleWageRounding(const EmployeeMonth& month);
// For all whose employee-month, M, meets the condition.
bool SettleWageRounding(const CompanyMonth& month, const QString& ofEmployees);
