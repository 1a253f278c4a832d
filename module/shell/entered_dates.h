#pragma once

#include "module/common/months.h"

class TCustomMaskEdit;
class TZelEdit;

// Refuses what is no date.
TDateTime EnteredDate(TCustomMaskEdit& edit);
// Today's, which is then shown, in the place of what is no date.
TDateTime DateOrToday(TCustomMaskEdit& edit);

void ShowMonth(const YearMonth& shown, TZelEdit& month, TZelEdit& year);
// Refuses what is no month of those years.
YearMonth EnteredMonth(TZelEdit& month, TZelEdit& year, int firstYear, int lastYear);
