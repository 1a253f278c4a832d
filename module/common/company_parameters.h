#pragma once

#include "module/common/parameter_row.h"

// Parameters that a company chooses in program 13 and that are stored in reserve columns of KODPRM. `row` is a row of
// that table, or of a view that joins it with others, such as PERGENEL.

// Whether private insurance is exempt from tax up to a limit for the month, and not for the year.
bool LimitsInsuranceByMonth(const TDataSet& row);
// Whether Saturdays are free. Leave then uses up no Saturdays, because they are subtracted when the leave is earned.
bool HasFiveDayWeek(const TDataSet& row);
bool HasFiveDayWeek(const QString& Isyeri);
// Whether the mining part of extra earnings depends on the days in the mine, and not on the wage earned there.
bool SharesExtraEarningsByDays(const TDataSet& row);
// Whether an agreed net is grossed up without the earnings that were carried over from earlier months.
bool GrossesUpWithoutCarriedEarnings(const TDataSet& row);
// The day from which leave counts as worked days in premium declarations and remissions; 0 if it never does.
TDateTime StartOfLeaveAsWorkedDays(const TDataSet& row);
// Whether employees without an agreed net get the remitted income tax. Otherwise the employer keeps it.
bool AddsRemittedTaxToNet(const TDataSet& row);
// Whether income tax is remitted by law 3218, and not by law 5084.
bool RemitsTaxByLaw3218(const TDataSet& row);
// The minimum wage support: the highest daily premium base for which days count, and the amount for each day.
double DailyBaseLimitOfSupport(const TDataSet& row);
double DailyAmountOfSupport(const TDataSet& row);
// The day from which employees must be enrolled in the private pension; 0 if none was entered.
TDateTime StoredPensionStart(const TDataSet& row);
