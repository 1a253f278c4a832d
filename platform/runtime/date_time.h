#pragma once

#include <optional>

#include "platform/runtime/number_text.h"

// Days since 30 December 1899; the fraction is the time of day. 0 is "no date".
using TDateTime = double;

// The value of an empty date field. It stands for 1 January of year 1 in the whole suite, although by the calendar that
// day would have the next higher number. Every date up to this value counts as no date.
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
TDateTime AddMonths(TDateTime date, int months);  // 31 January plus one month is the last day of February

// A pattern consists of d, m, y, h, n (minutes), s, z (milliseconds) and quoted text, as in "dd/mm/yyyy hh:nn".
QString FormatDateTime(const QString& pattern, TDateTime date, const FormatSettings& format = ProcessFormat());
QString DateToText(TDateTime date, const FormatSettings& format = ProcessFormat());

// Both read a date in the short date format, which a time may follow. `twoDigitYearWindow` decides the century of a
// two-digit year.
TDateTime TextToDate(QStringView text, const FormatSettings& format = ProcessFormat());  // raises EConvertError
std::optional<TDateTime> ParseDate(QStringView text, const FormatSettings& format = ProcessFormat());
// Reads hh:nn, hh:nn:ss or hh:nn:ss.zzz.
std::optional<TDateTime> ParseTime(QStringView text, const FormatSettings& format = ProcessFormat());

// The embedded database stores dates in this format: yyyy-mm-dd, followed by " hh:nn:ss" or " hh:nn:ss.zzz" when there
// is a time.
QString DateToIso(TDateTime date);
std::optional<TDateTime> IsoToDate(QStringView text);
