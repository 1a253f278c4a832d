#pragma once

#include "platform/runtime/date_time.h"

// The number of public holidays in the company's calendar from `first` to `last`, both included. Those on Sundays don't
// count.
int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last, bool withSaturdays = true);

int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year);
