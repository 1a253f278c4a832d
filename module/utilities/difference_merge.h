#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// Closing the difference payroll of a past month. Both abort, and leave all as it was, once the clerk has been told why
// its totals can't be built.

// The totals that reports and declarations read.
void BuildDifferenceTotals(BatchRun& run, const CompanyMonth& month);

// Builds them too. Their tax joins the year's as it stands now, their premiums the ledger card of their own month. An
// earlier merge of the month is taken back first, so that each difference counts once. One that a year's end
// has closed stays, and the month is refused.
void MergeDifference(BatchRun& run, const CompanyMonth& month);
