#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

// Dates as a server reads, writes and reckons with them.

// In which order a text such as 5.01.2024 has its parts. A year in front is always followed by month and day.
enum class SqlDateOrder { MonthFirst, DayFirst };

// yyyy-mm-dd, yyyymmdd and the other ways to write a date, with or without a time. Nothing when it is none.
std::optional<TDateTime> ReadSqlDate(QStringView text, SqlDateOrder order);

// By the number that CONVERT has for a form: 104 is dd.mm.yyyy. Nothing for a number it does not know.
std::optional<QString> WriteSqlDate(TDateTime date, int style);
SqlDateOrder OrderOfSqlStyle(int style, SqlDateOrder otherwise);

// `part` is YEAR, QUARTER, MONTH, DAYOFYEAR, DAY, WEEK, WEEKDAY, HOUR, MINUTE or SECOND.
TDateTime AddToSqlDate(QStringView part, double number, TDateTime date);
qint64 SqlDateDifference(QStringView part, TDateTime from, TDateTime to);  // counts the borders that lie between
int PartOfSqlDate(QStringView part, TDateTime date);
