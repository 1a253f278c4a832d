#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// A company has worked in a month when it has wage codes there.
bool HasWorkedIn(const CompanyMonth& month);
bool WasClosed(const CompanyMonth& month);
// Whether an earlier month was closed again, which has deleted most employees' rows in `month`.
bool WasEmptied(const CompanyMonth& month);

// Lets the company work in another month where it has worked before, in the last part of that month. Payroll rows don't
// change. The company's rates and flags are stored for the month that is left, and those of the other month are
// restored.
void GecmisAyaDon(BatchRun& run, const CompanyMonth& target);
// Sends an e-mail to the users who are to be informed of such a change, if there are any.
void GecmisAyaDonusBildir(const CompanyMonth& target);

// For work that was begun in the wrong month: moves the current company's month with all its parts to `target`, and
// deletes the payroll stored there. Nothing is calculated again.
void RelabelMonth(BatchRun& run, const YearMonth& target);
