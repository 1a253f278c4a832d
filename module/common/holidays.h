#pragma once

#include "platform/runtime/date_time.h"

// Public holidays of the company's calendar, both ends included; Sundays among them don't count.
int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last, bool withSaturdays = true);

int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year);

// Leave costs no Saturdays: they come off when it is earned.
bool HasFiveDayWeek(const QString& Isyeri);
