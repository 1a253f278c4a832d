#pragma once

#include "platform/runtime/date_time.h"

// Dates as the text message service writes and reads them.
QString FormatIsoDateTime(TDateTime moment);      // 2023-05-31T09:12:00
QString FormatServiceDateTime(TDateTime moment);  // 2023-05-31 09:12
QString FormatServiceDate(TDateTime date);        // 2023-05-31

// Reads a text by a mask such as "yyyy-mm-ddThh:nn:ss" or "dd mmmm yy hh:nn ampm"; 0 when there is no such moment.
TDateTime ParseDateTimeByMask(const QString& mask, const QString& text);

// Moments as the notification and approval services write them: 2023-05-31 09:12:00. NoServiceDate stands for something
// that hasn't happened yet, and for a text that can't be read.
constexpr TDateTime NoServiceDate = 2;  // 1 January 1900
QString FormatServiceMoment(TDateTime moment);
TDateTime ParseServiceMoment(const QString& text);
