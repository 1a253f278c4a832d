#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

// A company has worked in a month when it has wage codes there.
bool HasWorkedIn(const CompanyMonth& month);
bool WasClosed(const CompanyMonth& month);

// Lets the company work in another month that it has worked in, in the last period of that. No payroll row changes:
// the month that is left keeps the company's rates and flags, and the company gets those of the other.
void GecmisAyaDon(BatchRun& run, const CompanyMonth& target);
// Tells those who want to hear of it.
void GecmisAyaDonusBildir(const CompanyMonth& target);

// For work that was begun in the wrong month: the current company's month becomes the other one with all its periods,
// and what was stored there is dropped. Nothing is calculated again.
void RelabelMonth(BatchRun& run, const YearMonth& target);
