#pragma once

#include <optional>

#include "platform/runtime/number_text.h"

// Days since 30 December 1899; the fraction is the time of day. 0 is "no date".
using TDateTime = double;

// How an empty date field reads: 1 January of year 1, which has this number in the whole suite although the
// calendar would give it the next one. Every date at or below it is none.
constexpr TDateTime EmptyDate = -693594.0;

struct DateParts {
    int year = 0;
    int month = 0;
    int day = 0;
};
struct TimeParts {
    int hour = 0;
    int minute = 0;
    int second = 0;
    int millisecond = 0;
};

bool IsValidDate(int year, int month, int day);
TDateTime EncodeDate(int year, int month, int day);  // raises EConvertError on 31.02.
TDateTime EncodeTime(int hour, int minute, int second, int millisecond = 0);
DateParts DecodeDate(TDateTime date);
TimeParts DecodeTime(TDateTime date);

int DaysInMonth(int year, int month);
int DayOfWeek(TDateTime date);                    // 1 is Sunday
TDateTime AddMonths(TDateTime date, int months);  // 31 January and one month is the last of February

// Patterns of d, m, y, h, n, s, z and quoted text, as in "dd/mm/yyyy hh:nn".
QString FormatDateTime(const QString& pattern, TDateTime date, const FormatSettings& format = ProcessFormat());
QString DateToText(TDateTime date, const FormatSettings& format = ProcessFormat());

// In the short date format; a time may follow. Two-digit years fall into the window around this year.
TDateTime TextToDate(QStringView text, const FormatSettings& format = ProcessFormat());  // raises EConvertError
std::optional<TDateTime> ParseDate(QStringView text, const FormatSettings& format = ProcessFormat());
// hh:nn, hh:nn:ss or hh:nn:ss.zzz
std::optional<TDateTime> ParseTime(QStringView text, const FormatSettings& format = ProcessFormat());

// yyyy-mm-dd, with " hh:nn:ss" or " hh:nn:ss.zzz" when there is a time; how the embedded database keeps dates.
QString DateToIso(TDateTime date);
std::optional<TDateTime> IsoToDate(QStringView text);
