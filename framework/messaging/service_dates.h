#pragma once

#include "platform/runtime/date_time.h"

// Dates as the text message service writes and reads them.
QString FormatIsoDateTime(TDateTime moment);      // 2023-05-31T09:12:00
QString FormatServiceDateTime(TDateTime moment);  // 2023-05-31 09:12
QString FormatServiceDate(TDateTime date);        // 2023-05-31

// By a mask such as "yyyy-mm-ddThh:nn:ss" or "dd mmmm yy hh:nn ampm"; 0 when there is no such moment.
TDateTime ParseDateTimeByMask(const QString& mask, const QString& text);

// As the notification and approval services write them: 2023-05-31 09:12:00. A moment that hasn't come to pass is
// NoServiceDate, which is also what a text that can't be read gives.
constexpr TDateTime NoServiceDate = 2;  // 1 January 1900
QString FormatServiceMoment(TDateTime moment);
TDateTime ParseServiceMoment(const QString& text);
