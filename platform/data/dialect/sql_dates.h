#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

// Reads, writes and calculates with dates as SQL Server does.

// The order of day and month in a text such as 5.01.2024. If the year comes first, month and day always follow in this
// order.
enum class SqlDateOrder { MonthFirst, DayFirst };

// Reads yyyy-mm-dd, yyyymmdd and other common forms of a date, with or without a time. Returns nothing when the text is
// no date.
std::optional<TDateTime> ReadSqlDate(QStringView text, SqlDateOrder order);

// Writes a date in the format that has this number in CONVERT: 104 is dd.mm.yyyy. Returns nothing for an unknown
// number.
std::optional<QString> WriteSqlDate(TDateTime date, int style);
SqlDateOrder OrderOfSqlStyle(int style, SqlDateOrder otherwise);

// `part` is YEAR, QUARTER, MONTH, DAYOFYEAR, DAY, WEEK, WEEKDAY, HOUR, MINUTE or SECOND.
TDateTime AddToSqlDate(QStringView part, double number, TDateTime date);
qint64 SqlDateDifference(QStringView part, TDateTime from, TDateTime to);  // how often a new `part` begins in between
int PartOfSqlDate(QStringView part, TDateTime date);
