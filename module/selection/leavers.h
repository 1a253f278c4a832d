#pragma once

#include "module/common/months.h"

class ReportSelection;
class TZuvuOnSorguForm;

// A selection form selects only employees who have a payroll in the current month. This function also includes those
// who left before it, as far back as the restriction of the exit date goes. To be called when the restrictions are
// ready to be used.
void IncludeLeavers(ReportSelection& selection);

// Makes the form's restriction of the exit date begin on 1 January of the year before `month`.
void IncludeLeaversSinceLastYear(TZuvuOnSorguForm& form, int exitDateField, YearMonth month);
