/*
 * Converts between texts and dates and does the date arithmetic of SQL. ReadSqlDate first lets
 * ReadNumbers cut a text into groups of digits, then decides from the lengths of the groups which
 * is the year. OrderOfSqlStyle supplies the order of day and month for a style number, and
 * WriteSqlDate turns the same numbers into patterns. The functions that take a `part` compare it
 * exactly, so it must be in capitals, and an unknown name ends in the last return of each
 * function.
 */
#include "platform/data/dialect/sql_dates.h"

#include <array>
#include <cmath>

#include "platform/runtime/rounding.h"

namespace {

// The groups of digits in the order of the text. "2024-05-01 13:45:10.5" gives seven values, the
// most there is room for, and the digit counts 4, 2, 2, 2, 2, 2, 1. The counts are kept because a
// value alone doesn't show leading zeros: 05 and 5 are both 5.
struct Numbers {
    std::array<int, 7> value{};
    std::array<int, 7> digitCounts{};
    int count = 0;
};

// Reads the groups of digits in a text. Returns nothing when it contains other characters than digits and the usual
// separators.
std::optional<Numbers> ReadNumbers(QStringView text) {
    Numbers numbers;
    bool inside = false;
    for (const QChar c : text) {
        if (c >= u'0' && c <= u'9') {
            // An eighth group is refused before it could be written behind the end of the arrays.
            if (!inside && ++numbers.count > int(numbers.value.size())) return std::nullopt;
            inside = true;
            const size_t i = size_t(numbers.count - 1);
            // Nine digits give at most 999999999, which still fits into an int.
            if (++numbers.digitCounts[i] > 9) return std::nullopt;
            numbers.value[i] = numbers.value[i] * 10 + (c.unicode() - u'0');
        } else if (c == u'-' || c == u'/' || c == u'.' || c == u':' || c == u' ' || c == u'T') {
            inside = false;
        } else {
            return std::nullopt;
        }
    }
    return numbers;
}

int Floor(double value) { return int(std::floor(value)); }

// Milliseconds are dropped, so differences are counted in whole seconds.
double SecondsOfDay(TDateTime date) {
    const TimeParts time = DecodeTime(date);
    return time.hour * 3600 + time.minute * 60 + time.second;
}

// The first of January is day 1, and the first of February is day 32.
int DayOfYear(TDateTime date) { return int(std::floor(date) - EncodeDate(DecodeDate(date).year, 1, 1)) + 1; }

}  // namespace

std::optional<TDateTime> ReadSqlDate(QStringView text, SqlDateOrder order) {
    auto numbers = ReadNumbers(text.trimmed());
    // An empty text, or one of separators alone, passes ReadNumbers with no groups.
    if (!numbers || numbers->count == 0) return std::nullopt;
    DateParts date;
    int dateParts = 3;
    // Eight digits in one group are a whole date: 20240501 gives 2024, then 202405 % 100 = 5, then
    // 1. The time then starts at the second group instead of the fourth.
    if (numbers->digitCounts[0] == 8) {
        date = {numbers->value[0] / 10000, numbers->value[0] / 100 % 100, numbers->value[0] % 100};
        dateParts = 1;
    } else if (numbers->count < 3) {
        return std::nullopt;
    } else if (numbers->digitCounts[0] == 4) {
        date = {numbers->value[0], numbers->value[1], numbers->value[2]};
    } else if (numbers->digitCounts[2] == 4) {
        // With 5.01.2024, MonthFirst gives the first of May and DayFirst the fifth of January.
        const bool monthFirst = order == SqlDateOrder::MonthFirst;
        date = {numbers->value[2], numbers->value[monthFirst ? 0 : 1], numbers->value[monthFirst ? 1 : 0]};
    } else {
        return std::nullopt;
    }
    const int* time = numbers->value.data() + dateParts;
    const int timeParts = numbers->count - dateParts;
    // An hour without minutes is refused. The date must be checked before EncodeDate gets it.
    if (!IsValidDate(date.year, date.month, date.day) || timeParts == 1) return std::nullopt;
    const TDateTime day = EncodeDate(date.year, date.month, date.day);
    if (timeParts == 0) return day;
    const int second = timeParts > 2 ? time[2] : 0;
    const int fraction = timeParts > 3 ? numbers->digitCounts[size_t(dateParts) + 3] : 0;
    // The digits are a decimal fraction, so their number matters: .5 gives 5 * 100 = 500
    // milliseconds, .05 gives 5 * 10 = 50, and .1234567 is cut to 123.
    const int millisecond = fraction ? int(time[3] * std::pow(10.0, 3 - fraction)) : 0;
    if (time[0] > 23 || time[1] > 59 || second > 59) return std::nullopt;
    const double timeOfDay = EncodeTime(time[0], time[1], second, millisecond);
    // Below day zero the time is subtracted, so that the digits behind the point still give the
    // time: day -2 at 06:00 becomes -2.25.
    return day < 0 ? day - timeOfDay : day + timeOfDay;
}

namespace {

// Writes a date such as "May  1 2024  1:45PM".
QString WriteLongForm(TDateTime date) {
    static constexpr const char* months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                             "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    const DateParts day = DecodeDate(date);
    const TimeParts time = DecodeTime(date);
    // Hours run from 12 over 1 to 11: 0 becomes 11 % 12 + 1 = 12, and 13 becomes 24 % 12 + 1 = 1.
    return QString::asprintf("%s %2d %04d %2d:%02d%s", months[day.month - 1], day.day, day.year,
                             (time.hour + 11) % 12 + 1, time.minute, time.hour < 12 ? "AM" : "PM");
}

}  // namespace

std::optional<QString> WriteSqlDate(TDateTime date, int style) {
    if (style == 0 || style == 100) return WriteLongForm(date);
    // Separators stand in quotes so that they are written as they are. Minutes are nn, because mm
    // is the month.
    static constexpr std::pair<int, const char16_t*> patterns[] = {{1, u"mm'/'dd'/'yy"},
                                                                   {2, u"yy'.'mm'.'dd"},
                                                                   {3, u"dd'/'mm'/'yy"},
                                                                   {4, u"dd'.'mm'.'yy"},
                                                                   {5, u"dd'-'mm'-'yy"},
                                                                   {10, u"mm'-'dd'-'yy"},
                                                                   {11, u"yy'/'mm'/'dd"},
                                                                   {12, u"yymmdd"},
                                                                   {101, u"mm'/'dd'/'yyyy"},
                                                                   {102, u"yyyy'.'mm'.'dd"},
                                                                   {103, u"dd'/'mm'/'yyyy"},
                                                                   {104, u"dd'.'mm'.'yyyy"},
                                                                   {105, u"dd'-'mm'-'yyyy"},
                                                                   {108, u"hh':'nn':'ss"},
                                                                   {110, u"mm'-'dd'-'yyyy"},
                                                                   {111, u"yyyy'/'mm'/'dd"},
                                                                   {112, u"yyyymmdd"},
                                                                   {120, u"yyyy'-'mm'-'dd hh':'nn':'ss"},
                                                                   {121, u"yyyy'-'mm'-'dd hh':'nn':'ss'.'zzz"},
                                                                   {126, u"yyyy'-'mm'-'dd'T'hh':'nn':'ss"}};
    for (const auto& [number, pattern] : patterns)
        if (number == style) return FormatDateTime(QString::fromUtf16(pattern), date);
    return std::nullopt;
}

// Styles that begin with the year, such as 102, may fall through to `otherwise`, since ReadSqlDate
// ignores the order for them.
SqlDateOrder OrderOfSqlStyle(int style, SqlDateOrder otherwise) {
    switch (style) {
        case 1:
        case 10:
        case 101:
        case 110: return SqlDateOrder::MonthFirst;
        case 3:
        case 4:
        case 5:
        case 103:
        case 104:
        case 105: return SqlDateOrder::DayFirst;
        default: return otherwise;
    }
}

TDateTime AddToSqlDate(QStringView part, double number, TDateTime date) {
    // Fractions are cut towards zero, so 1.9 adds 1 and -1.9 adds -1.
    const double whole = std::trunc(number);
    if (part == u"YEAR") return AddMonths(date, int(whole) * 12);
    if (part == u"QUARTER") return AddMonths(date, int(whole) * 3);
    if (part == u"MONTH") return AddMonths(date, int(whole));
    if (part == u"WEEK") return date + whole * 7;
    if (part == u"HOUR") return date + whole / 24;
    if (part == u"MINUTE") return date + whole / 1440;
    if (part == u"SECOND") return date + whole / 86400;
    // DAY, DAYOFYEAR and WEEKDAY all add days.
    return date + whole;
}

qint64 SqlDateDifference(QStringView part, TDateTime from, TDateTime to) {
    const DateParts a = DecodeDate(from);
    const DateParts b = DecodeDate(to);
    // Only the calendar months count, not the days in them: from 31 January to 1 February is one
    // month.
    const qint64 months = (b.year - a.year) * 12 + b.month - a.month;
    const qint64 days = Floor(to) - Floor(from);
    if (part == u"YEAR") return b.year - a.year;
    // From November 2023 to February 2024 this gives 4 + 0 - 3 = 1.
    if (part == u"QUARTER") return (b.year - a.year) * 4 + (b.month - 1) / 3 - (a.month - 1) / 3;
    if (part == u"MONTH") return months;
    // Moves both dates back to the start of their weeks, so the sum is a multiple of 7. With
    // Sunday as 1, Saturday to the next day gives (1 + 7 - 1) / 7 = 1, and Sunday to the Saturday
    // after it (6 + 1 - 7) / 7 = 0.
    if (part == u"WEEK") return (days + DayOfWeek(from) - DayOfWeek(to)) / 7;
    if (part == u"HOUR") return days * 24 + DecodeTime(to).hour - DecodeTime(from).hour;
    // Each time is cut to its minute before subtracting, so 10:00:59 to 10:01:00 counts as 601 -
    // 600 = 1.
    if (part == u"MINUTE") return days * 1440 + Truncate(SecondsOfDay(to) / 60) - Truncate(SecondsOfDay(from) / 60);
    if (part == u"SECOND") return days * 86400 + Truncate(SecondsOfDay(to) - SecondsOfDay(from));
    return days;
}

int PartOfSqlDate(QStringView part, TDateTime date) {
    const DateParts day = DecodeDate(date);
    const TimeParts time = DecodeTime(date);
    if (part == u"YEAR") return day.year;
    if (part == u"QUARTER") return (day.month - 1) / 3 + 1;
    if (part == u"MONTH") return day.month;
    if (part == u"DAY") return day.day;
    if (part == u"DAYOFYEAR") return DayOfYear(date);
    if (part == u"WEEKDAY") return DayOfWeek(date);
    // Week 1 is the one that holds 1 January, however short. In 2024 that was a Monday, weekday 2,
    // so 6 January gives 6 / 7 + 1 = 1 and Sunday the 7th gives 7 / 7 + 1 = 2.
    if (part == u"WEEK") return (DayOfYear(date) + DayOfWeek(EncodeDate(day.year, 1, 1)) - 2) / 7 + 1;
    if (part == u"HOUR") return time.hour;
    if (part == u"MINUTE") return time.minute;
    return time.second;
}
