#pragma once

#include "module/common/months.h"

class TCustomMaskEdit;
class TZelEdit;

// Returns the date in the edit, and refuses an invalid one.
TDateTime EnteredDate(TCustomMaskEdit& edit);
// Returns the date in the edit. An invalid one is replaced by today's, which the edit then shows.
TDateTime DateOrToday(TCustomMaskEdit& edit);

void ShowMonth(const YearMonth& shown, TZelEdit& month, TZelEdit& year);
// Returns the month in the two edits, and refuses one that is invalid or outside these years.
YearMonth EnteredMonth(TZelEdit& month, TZelEdit& year, int firstYear, int lastYear);
