#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// Closes a month: stores its totals, ledger cards and carried amounts, creates the next month from it and lets the
// company work there. Rows of the new month and of later ones are replaced, so a month can be closed again.

enum class NewLines { ThirtyDays, Empty };

// Whether hires and leavers of the new month get days of their own, and keep what was entered for them in advance.
bool GirisCikisAyri();

// The batch job of a month transfer, also for callers without a window.
BatchJob MonthTransferJob();

// Closes the company's month in one transaction of the run. Returns false when the company is left out: it has no
// parameters, or the user answered no to the question about its leave period. Raises a warning when the company no
// longer works in that month. The session isn't changed; ReloadCompanyPeriod does that.
bool SirketDevret(BatchRun& run, const CompanyMonth& closed, NewLines lines, bool girisCikisAyri);

// Sends an e-mail to the users who are to be informed of a month transfer, if there are any.
void DevirBildirimiGonder(int closedMonth, int newMonth);

// The days on the payroll lines of a whole month, by kind.
struct DayValues {
    double normal = 0;
    double weeklyRest = 0;
    double holidays = 0;

    bool operator==(const DayValues&) const = default;
};
DayValues DayValuesOf(YearMonth month, double workingDays, double holidays);
