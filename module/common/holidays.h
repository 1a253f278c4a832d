#pragma once

#include "platform/runtime/date_time.h"

// Public holidays of the company's calendar, both ends included; Sundays among them don't count.
int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last);

int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year);
