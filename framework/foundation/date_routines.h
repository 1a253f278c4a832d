#pragma once

#include "platform/runtime/date_time.h"

inline int GetYearOfDate(TDateTime date) { return DecodeDate(date).year; }
inline int GetMonthOfDate(TDateTime date) { return DecodeDate(date).month; }
inline int GetDayOfDate(TDateTime date) { return DecodeDate(date).day; }
// Of the date's month.
int DaysInMonthOf(TDateTime date);

// To the nearest minute. The other way round the result is negative and its half cut off: 08:00, 09:30 gives -89.
int MinutesBetween(TDateTime later, TDateTime earlier);
