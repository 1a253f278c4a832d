#pragma once

#include "framework/reports/rapor_form.h"
#include "tests/support/selection_user.h"

// Presses the report button and waits for the end of the report, which stays on the screen.
TRaporForm& RunReport(TOnSorguForm& form);
// Waits until no report is running. Meanwhile the windows still react.
void AwaitReports();

// The rows of all sheets as the user reads them: "1001|AYŞE||26.005,50". Empty cells at the end are left out.
QStringList RowsOf(TRaporForm& report);
