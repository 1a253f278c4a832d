/*
 * Converts between TDateTime, calendar parts and text. A TDateTime counts days from 30 December
 * 1899, with the time as the fraction. Decoding goes through SplitDayAndTime, and encoding checks
 * its parts and raises EConvertError. The Parse functions and IsoToDate return nothing for bad
 * input instead, so they check the parts before they encode. JoinDayAndTime puts a day and a time
 * together, which needs care before day 0.
 */
#include "platform/runtime/date_time.h"

#include <QDate>
#include <QStringList>
#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/runtime/clock.h"
#include "platform/runtime/exceptions.h"

namespace {

constexpr qint64 MillisecondsOfDay = 86400000;
constexpr int FirstYear = 1;
constexpr int LastYear = 9999;
constexpr qint64 JulianDayOfZero = 2415019;  // the Julian day of 30 December 1899

// A moment as whole days and milliseconds. The time also counts forwards in negative dates: -1.25 is 06:00 on day -1.
struct Moment {
    qint64 day;
    qint64 milliseconds;
};
Moment SplitDayAndTime(TDateTime date) {
    // The negated comparison also catches NaN, which must not reach the conversion to an integer.
    if (!(std::fabs(date) < 1e7)) return {-10'000'000, 0};  // DecodeDate returns no date for this day
    const double day = std::trunc(date);
    // Rounding hides the small errors of binary fractions, so a time that was encoded as whole
    // milliseconds is read back exactly.
    const qint64 milliseconds = std::llround(std::fabs(date - day) * MillisecondsOfDay);
    if (milliseconds < MillisecondsOfDay) return {qint64(day), milliseconds};
    // A time less than half a millisecond before midnight rounds up to a full day, so it becomes
    // 00:00 of the next day.
    return {qint64(day) + 1, 0};
}
// The inverse of the split: day -1 with 0.25 gives -1.25, day 2 with 0.25 gives 2.25.
TDateTime JoinDayAndTime(TDateTime day, double time) { return day < 0 ? day - time : day + time; }

}  // namespace

int DaysInMonth(int year, int month) {
    // QDate returns 0 days for a month or year that doesn't exist, such as month 13.
    const int days = QDate(year, month, 1).daysInMonth();
    if (days == 0) throw EConvertError(u"Böyle bir tarih yok"_s);
    return days;
}

bool IsValidDate(int year, int month, int day) {
    return year >= FirstYear && year <= LastYear && QDate::isValid(year, month, day);
}

TDateTime EncodeDate(int year, int month, int day) {
    if (!IsValidDate(year, month, day)) throw EConvertError(u"Böyle bir tarih yok"_s);
    const TDateTime date = TDateTime(QDate(year, month, day).toJulianDay() - JulianDayOfZero);
    // The day after EmptyDate shares its value with EmptyDate, so it is stored as EmptyDate.
    // DecodeDate reverses this, and that day survives the round trip.
    return date == EmptyDate + 1 ? EmptyDate : date;
}

TDateTime EncodeTime(int hour, int minute, int second, int millisecond) {
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 || millisecond < 0 ||
        millisecond > 999)
        throw EConvertError(u"Böyle bir saat yok"_s);
    // The result is below 1. For example 12:30 is 45000000 milliseconds, which gives about 0.5208.
    return double(((hour * 60 + minute) * 60 + second) * qint64(1000) + millisecond) / MillisecondsOfDay;
}

DateParts DecodeDate(TDateTime date) {
    const qint64 day = SplitDayAndTime(date).day;
    const QDate found = QDate::fromJulianDay((day == qint64(EmptyDate) ? day + 1 : day) + JulianDayOfZero);
    // A day outside the years 1 to 9999 gives default parts rather than an error.
    if (found.year() < FirstYear || found.year() > LastYear) return {};
    return {found.year(), found.month(), found.day()};
}

TimeParts DecodeTime(TDateTime date) {
    const qint64 time = SplitDayAndTime(date).milliseconds;
    // For example 45296789 milliseconds are 12:34:56.789.
    return {int(time / 3600000), int(time / 60000 % 60), int(time / 1000 % 60), int(time % 1000)};
}

int DayOfWeek(TDateTime date) {
    // Qt counts from Monday as 1 to Sunday as 7. The remainder turns Sunday into 0, so the results
    // run from 1 for Sunday to 7 for Saturday.
    return QDate::fromJulianDay(SplitDayAndTime(date).day + JulianDayOfZero).dayOfWeek() % 7 +
           1;  // Sunday is the first
}

// Keeps the time, and shortens the day when the new month has fewer: 31 January 2024 plus one
// month is 29 February 2024.
TDateTime AddMonths(TDateTime date, int months) {
    const auto [year, month, day] = DecodeDate(date);
    // Months are counted from year 0 with January as 0, so a change of year needs no special case.
    // January 2024 plus 1 is 24289, which is year 2024 and month 2.
    const int count = year * 12 + month - 1 + months;
    // A count below 12 lies before year 1. Years after 9999 are refused by EncodeDate.
    if (count < 12) throw EConvertError(u"Böyle bir tarih yok"_s);
    const int newYear = count / 12;
    const int newMonth = count % 12 + 1;
    const TDateTime result = EncodeDate(newYear, newMonth, std::min(day, DaysInMonth(newYear, newMonth)));
    return JoinDayAndTime(result, std::fabs(date - std::trunc(date)));
}

namespace {

const QStringList& MonthNames() {
    static const QStringList names = {u"Ocak"_s,   u"Şubat"_s,   u"Mart"_s,  u"Nisan"_s, u"Mayıs"_s, u"Haziran"_s,
                                      u"Temmuz"_s, u"Ağustos"_s, u"Eylül"_s, u"Ekim"_s,  u"Kasım"_s, u"Aralık"_s};
    return names;
}
// Starts with Sunday, so that DayOfWeek minus 1 is the index. ShortDayNames has the same order.
const QStringList& DayNames() {
    static const QStringList names = {u"Pazar"_s,    u"Pazartesi"_s, u"Salı"_s,     u"Çarşamba"_s,
                                      u"Perşembe"_s, u"Cuma"_s,      u"Cumartesi"_s};
    return names;
}
const QStringList& ShortDayNames() {
    static const QStringList names = {u"Paz"_s, u"Pzt"_s, u"Sal"_s, u"Çar"_s, u"Per"_s, u"Cum"_s, u"Cmt"_s};
    return names;
}

// Longer numbers aren't cut: 7 with width 2 gives "07", but 2024 stays "2024".
QString PadWithZeros(int number, int width) { return QString::number(number).rightJustified(width, u'0'); }

}  // namespace

// Goes through the pattern in runs of the same letter, ignoring case, and the length of a run
// selects the form. On 5 March 2024 "d.mm.yyyy" gives "5.03.2024", and "dddd" gives the full name
// of the day.
QString FormatDateTime(const QString& pattern, TDateTime date, const FormatSettings& format) {
    const auto [year, month, day] = DecodeDate(date);
    const auto [hour, minute, second, millisecond] = DecodeTime(date);
    QString text;
    bool followsHour = false;
    for (qsizetype i = 0; i < pattern.size();) {
        const QChar c = pattern[i];
        if (c == u'\'' || c == u'"') {
            const qsizetype end = pattern.indexOf(c, i + 1);
            // Quoted text is copied without its quotes. If the closing quote is absent, the rest
            // of the pattern counts as quoted.
            text += pattern.mid(i + 1, (end < 0 ? pattern.size() : end) - i - 1);
            i = end < 0 ? pattern.size() : end + 1;
            continue;
        }
        qsizetype count = 1;
        while (i + count < pattern.size() && pattern[i + count].toLower() == c.toLower()) ++count;
        const int width = count >= 2 ? 2 : 1;
        QChar kind = c.toLower();
        if (kind == u'm' && followsHour) kind = u'n';  // after the hour, "mm" means minutes
        switch (kind.unicode()) {
            case u'd':
                text += count <= 2   ? PadWithZeros(day, width)
                        : count == 3 ? ShortDayNames()[DayOfWeek(date) - 1]
                                     : DayNames()[DayOfWeek(date) - 1];
                break;
            case u'm':
                // The month is 0 when the date couldn't be decoded, and then there is no name to
                // look up.
                text += count <= 2 || month == 0 ? PadWithZeros(month, width)
                        : count == 3             ? MonthNames()[month - 1].left(3)
                                                 : MonthNames()[month - 1];
                break;
            case u'y': text += count <= 2 ? PadWithZeros(year % 100, 2) : PadWithZeros(year, 4); break;
            case u'h': text += PadWithZeros(hour, width); break;
            case u'n': text += PadWithZeros(minute, width); break;
            case u's': text += PadWithZeros(second, width); break;
            // Only three or more letters pad the milliseconds, so 7 is "7" for "z" and "007" for
            // "zzz".
            case u'z': text += PadWithZeros(millisecond, count >= 3 ? 3 : 1); break;
            case u'/': text += QString(count, format.dateSeparator); break;
            case u':': text += QString(count, format.timeSeparator); break;
            default: text += pattern.mid(i, count); break;
        }
        // Separators don't change the flag, so it lasts across the colon in "hh:mm". The next
        // letter clears it, and in "hh:mm dd.mm" the last "mm" is the month again.
        if (kind.isLetter()) followsHour = kind == u'h';
        i += count;
    }
    return text;
}

QString DateToText(TDateTime date, const FormatSettings& format) {
    return FormatDateTime(format.shortDateFormat, date, format);
}

namespace {

struct Number {
    int value = 0;
    // Tells "24", a short year, from "0024", which is taken as written.
    qsizetype digitCount = 0;
};

// Reads the numbers between the separators. Returns nothing when any part isn't a number of up to four digits.
std::vector<Number> ReadNumbersBetween(QStringView text, QChar separator) {
    std::vector<Number> numbers;
    for (const QStringView part : text.split(separator)) {
        // Accepting only the digits 0 to 9 excludes signs and blanks, and the limit of four keeps
        // toInt from overflowing. An empty part, as in "1..2024", is refused too.
        const bool isNumber = !part.isEmpty() && part.size() <= 4 &&
                              std::all_of(part.begin(), part.end(), [](QChar c) { return c >= u'0' && c <= u'9'; });
        if (!isNumber) return {};
        numbers.push_back({part.toInt(), part.size()});
    }
    return numbers;
}

// Reads hh:nn, hh:nn:ss or hh:nn:ss.zzz.
std::optional<double> ParseTimeWithSeparator(QStringView text, QChar separator) {
    const qsizetype point = text.lastIndexOf(u'.');
    int milliseconds = 0;
    // When the separator itself is a point, the last point can't introduce milliseconds.
    if (point > 0 && separator != u'.') {
        bool isNumber = false;
        // The digits are a decimal fraction, so they are filled or cut on the right: ".5" is 500
        // and ".1239" is 123 milliseconds.
        milliseconds = text.sliced(point + 1).toString().leftJustified(3, u'0', true).toInt(&isNumber);
        if (!isNumber || milliseconds < 0) return std::nullopt;
        text = text.first(point);
    }
    std::vector<Number> numbers = ReadNumbersBetween(text, separator);
    if (numbers.size() < 2 || numbers.size() > 3) return std::nullopt;
    // Adds 0 seconds when only hours and minutes were given.
    numbers.resize(3);
    if (numbers[0].value > 23 || numbers[1].value > 59 || numbers[2].value > 59) return std::nullopt;
    return EncodeTime(numbers[0].value, numbers[1].value, numbers[2].value, milliseconds);
}

int CurrentYear() { return DecodeDate(Today()).year; }

// Places a short year in the hundred years that begin `window` years before the current one. In
// 2024 with window 50 these start at 1974, so 80 becomes 1980, while 30 first gives 1930 and then
// 2030. With window 0 the year falls in the current century.
int ToFourDigitYear(Number year, int window) {
    if (year.digitCount > 2) return year.value;
    const int from = CurrentYear() - window;
    const int full = from / 100 * 100 + year.value;
    return window > 0 && full < from ? full + 100 : full;
}

// The order of day, month and year in a date format, for example "dmy".
QString OrderOfDateParts(const QString& format) {
    QString order;
    for (const QChar c : format.toLower())
        if (u"dmy"_s.contains(c) && !order.contains(c)) order.append(c);
    // A format that lacks one of the three parts falls back to day, month, year.
    return order.size() == 3 ? order : u"dmy"_s;
}

std::optional<TDateTime> ParseDateWithoutTime(QStringView text, const FormatSettings& format) {
    const std::vector<Number> numbers = ReadNumbersBetween(text, format.dateSeparator);
    if (numbers.size() < 2 || numbers.size() > 3) return std::nullopt;
    QString order = OrderOfDateParts(format.shortDateFormat);
    // With two numbers the year is left out, and day and month keep their order in the format. The
    // current year is filled in below.
    if (numbers.size() == 2) order.remove(u'y');

    DateParts date;
    for (size_t i = 0; i < numbers.size(); ++i) {
        const QChar kind = order[qsizetype(i)];
        if (kind == u'd') date.day = numbers[i].value;
        if (kind == u'm') date.month = numbers[i].value;
        if (kind == u'y') date.year = ToFourDigitYear(numbers[i], format.twoDigitYearWindow);
    }
    if (numbers.size() == 2) date.year = CurrentYear();
    // Checked here so that EncodeDate can't raise an error: 31.02.2024 gives nothing.
    if (!IsValidDate(date.year, date.month, date.day)) return std::nullopt;
    return EncodeDate(date.year, date.month, date.day);
}

}  // namespace

std::optional<TDateTime> ParseTime(QStringView text, const FormatSettings& format) {
    return ParseTimeWithSeparator(text.trimmed(), format.timeSeparator);
}

std::optional<TDateTime> ParseDate(QStringView text, const FormatSettings& format) {
    text = text.trimmed();
    const qsizetype blank = text.indexOf(u' ');
    const auto day = ParseDateWithoutTime(blank < 0 ? text : text.first(blank), format);
    // Also returns nothing when the date part is invalid.
    if (!day || blank < 0) return day;
    // The slice still begins with the blank, which ParseTime trims.
    const auto time = ParseTime(text.sliced(blank), format);
    // A wrong time makes the whole text invalid, rather than being dropped.
    return time ? std::optional(JoinDayAndTime(*day, *time)) : std::nullopt;
}

TDateTime TextToDate(QStringView text, const FormatSettings& format) {
    if (const auto date = ParseDate(text, format)) return *date;
    throw EConvertError(u"'%1' geçerli bir tarih değil"_s.arg(text));
}

QString DateToIso(TDateTime date) {
    const auto [year, month, day] = DecodeDate(date);
    const auto [hour, minute, second, millisecond] = DecodeTime(date);
    QString text = PadWithZeros(year, 4) + u'-' + PadWithZeros(month, 2) + u'-' + PadWithZeros(day, 2);
    // Midnight is left out, so a plain date gives "2024-03-05" and half past twelve gives
    // "2024-03-05 12:30:00".
    if (hour || minute || second || millisecond)
        text += u' ' + PadWithZeros(hour, 2) + u':' + PadWithZeros(minute, 2) + u':' + PadWithZeros(second, 2);
    // Milliseconds alone also make the condition above true, so they always follow the seconds.
    if (millisecond) text += u'.' + PadWithZeros(millisecond, 3);
    return text;
}

std::optional<TDateTime> IsoToDate(QStringView text) {
    text = text.trimmed();
    // The date may be at most ten characters long. "2024-3-5" is accepted alone, but before a time
    // it must be padded to "2024-03-05", or part of the time would fall into this slice.
    const std::vector<Number> numbers = ReadNumbersBetween(text.first(std::min<qsizetype>(text.size(), 10)), u'-');
    if (numbers.size() != 3 || numbers[0].digitCount != 4) return std::nullopt;
    if (!IsValidDate(numbers[0].value, numbers[1].value, numbers[2].value)) return std::nullopt;
    const TDateTime day = EncodeDate(numbers[0].value, numbers[1].value, numbers[2].value);
    if (text.size() <= 10) return day;
    if (text[10] != u' ' && text[10] != u'T') return std::nullopt;
    // Uses a colon whatever the user's format is, so text from DateToIso can be read back on any
    // setting.
    const auto time = ParseTimeWithSeparator(text.sliced(11), u':');
    return time ? std::optional(JoinDayAndTime(day, *time)) : std::nullopt;
}
