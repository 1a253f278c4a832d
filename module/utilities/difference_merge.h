#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// Steps that finish the difference payroll of a past month. When its totals can't be built, both functions tell the
// clerk why, change nothing and abort.

// Builds the totals that reports and declarations read, unless the month's difference is already merged.
void BuildDifferenceTotals(BatchRun& run, const CompanyMonth& month);

// Builds the totals, adds their tax to the employees' tax of the current year and their premiums to the ledger cards of
// `month`. An earlier merge of `month` is undone first, so each difference counts once. If that merge was made in
// another month, the clerk is refused.
void MergeDifference(BatchRun& run, const CompanyMonth& month);
