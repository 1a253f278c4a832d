#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// The end of a month: its totals, ledger cards and carries are stored, the next month is made of it, and the company
// works there from then on. Whatever stood in the new month and later is replaced, so a month can be closed again.

enum class NewLines { ThirtyDays, Empty };

// Whether the new month's hires and leavers get their own days, and keep what was entered for them ahead.
bool GirisCikisAyri();

// Like the window's, for those who have none.
BatchJob MonthTransferJob();

// In one transaction of the run. False when the company is left out: it has no parameters, or the user, asked about its
// leave period, said no. Raises when the company no longer works in that month. The session stays as it is: see
// ReloadCompanyPeriod.
bool SirketDevret(BatchRun& run, const CompanyMonth& closed, NewLines lines, bool girisCikisAyri);

// Tells those who want to hear of it, if there are any.
void DevirBildirimiGonder(int closedMonth, int newMonth);

// What the day lines of a whole month hold.
struct DayValues {
    double normal = 0;
    double weeklyRest = 0;
    double holidays = 0;

    bool operator==(const DayValues&) const = default;
};
DayValues DayValuesOf(YearMonth month, double workingDays, double holidays);
