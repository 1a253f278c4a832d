#pragma once

#include "module/common/months.h"

class TZelEdit;

void ShowMonth(const YearMonth& shown, TZelEdit& month, TZelEdit& year);
// Refuses what is no month of those years.
YearMonth EnteredMonth(TZelEdit& month, TZelEdit& year, int firstYear, int lastYear);
