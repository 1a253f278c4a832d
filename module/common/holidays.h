#pragma once

#include "platform/runtime/date_time.h"

// The number of public holidays in the company's calendar from `first` to `last`, both included. Those on Sundays don't
// count.
int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last, bool withSaturdays = true);

int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year);

// Whether Saturdays are free. Leave then uses up no Saturdays, because they are subtracted when the leave is earned.
bool HasFiveDayWeek(const QString& Isyeri);
