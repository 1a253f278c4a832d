#pragma once

#include "platform/runtime/date_time.h"

inline int GetYearOfDate(TDateTime date) { return DecodeDate(date).year; }
inline int GetMonthOfDate(TDateTime date) { return DecodeDate(date).month; }
inline int GetDayOfDate(TDateTime date) { return DecodeDate(date).day; }
int DaysInMonthOf(TDateTime date);

// Returns the minutes between two times, rounded to the nearest. When the times are swapped, the result is negative and
// about one minute short: 08:00 and 09:30 give -89.
int MinutesBetween(TDateTime later, TDateTime earlier);
