#pragma once

#include "module/common/months.h"

class ReportSelection;
class TZuvuOnSorguForm;

// A selection form keeps to the employees who have a payroll in the current month. This lets in those who left before
// it, as far back as the restriction of the exit date goes. For restrictions that are ready to be used.
void IncludeLeavers(ReportSelection& selection);

// From now on the form's restriction of the exit date begins with the year before that month.
void IncludeLeaversSinceLastYear(TZuvuOnSorguForm& form, int exitDateField, YearMonth month);
