#include "platform/runtime/date_time.h"

#include <QStringList>
#include <cmath>

#include "platform/runtime/clock.h"
#include "platform/runtime/exceptions.h"

namespace {

constexpr qint64 MillisecondsOfDay = 86400000;
constexpr int YearsFrom = 1;
constexpr int YearsTo = 9999;

// Days since 1 January of year 1, in the Gregorian calendar.
int DaysBefore(int year, int month, int day) {
    static constexpr int beforeMonth[] = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334};
    const int years = year - 1;
    const int leapDay = month > 2 && IsLeapYear(year);
    return years * 365 + years / 4 - years / 100 + years / 400 + beforeMonth[month - 1] + leapDay + day - 1;
}

// Whole days and milliseconds of a moment. Before 1900 the fraction still counts forwards.
struct Moment {
    qint64 day;
    qint64 milliseconds;
};
Moment Split(TDateTime date) {
    const double day = std::trunc(date);
    const qint64 milliseconds = std::llround(std::fabs(date - day) * MillisecondsOfDay);
    if (milliseconds < MillisecondsOfDay) return {qint64(day), milliseconds};
    return {qint64(day) + 1, 0};
}

}  // namespace

bool IsLeapYear(int year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }

int DaysInMonth(int year, int month) {
    static constexpr int days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    if (month < 1 || month > 12) throw EConvertError(u"Invalid argument to date encode"_s);
    return days[month - 1] + (month == 2 && IsLeapYear(year));
}

bool IsValidDate(int year, int month, int day) {
    return year >= YearsFrom && year <= YearsTo && month >= 1 && month <= 12 && day >= 1 &&
           day <= DaysInMonth(year, month);
}

TDateTime EncodeDate(int year, int month, int day) {
    if (!IsValidDate(year, month, day)) throw EConvertError(u"Invalid argument to date encode"_s);
    return DaysBefore(year, month, day) + EmptyDate;
}

TDateTime EncodeTime(int hour, int minute, int second, int millisecond) {
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 || millisecond < 0 ||
        millisecond > 999)
        throw EConvertError(u"Invalid argument to time encode"_s);
    return double(((hour * 60 + minute) * 60 + second) * qint64(1000) + millisecond) / MillisecondsOfDay;
}

DateParts DecodeDate(TDateTime date) {
    const qint64 days = Split(date).day - qint64(EmptyDate);
    if (days < 0) return {};
    int year = int(days * 400 / 146097) + 1;
    while (DaysBefore(year + 1, 1, 1) <= days) ++year;
    while (DaysBefore(year, 1, 1) > days) --year;
    int month = 12;
    while (DaysBefore(year, month, 1) > days) --month;
    return {year, month, int(days - DaysBefore(year, month, 1)) + 1};
}

TimeParts DecodeTime(TDateTime date) {
    const qint64 time = Split(date).milliseconds;
    return {int(time / 3600000), int(time / 60000 % 60), int(time / 1000 % 60), int(time % 1000)};
}

int DayOfWeek(TDateTime date) {
    const qint64 day = (Split(date).day - 1) % 7;  // day 1 was a Sunday
    return int(day < 0 ? day + 7 : day) + 1;
}

TDateTime AddMonths(TDateTime date, int months) {
    const auto [year, month, day] = DecodeDate(date);
    const int count = year * 12 + month - 1 + months;
    const int newYear = count / 12;
    const int newMonth = count % 12 + 1;
    if (count < 12) throw EConvertError(u"Invalid argument to date encode"_s);
    const TDateTime result = EncodeDate(newYear, newMonth, std::min(day, DaysInMonth(newYear, newMonth)));
    const double time = std::fabs(date - std::trunc(date));
    return result < 0 ? result - time : result + time;
}

namespace {

const QStringList& MonthNames() {
    static const QStringList names = {u"Ocak"_s,   u"Şubat"_s,   u"Mart"_s,  u"Nisan"_s, u"Mayıs"_s, u"Haziran"_s,
                                      u"Temmuz"_s, u"Ağustos"_s, u"Eylül"_s, u"Ekim"_s,  u"Kasım"_s, u"Aralık"_s};
    return names;
}
const QStringList& DayNames() {
    static const QStringList names = {u"Pazar"_s,    u"Pazartesi"_s, u"Salı"_s,     u"Çarşamba"_s,
                                      u"Perşembe"_s, u"Cuma"_s,      u"Cumartesi"_s};
    return names;
}

QString Padded(int number, int width) { return QString::number(number).rightJustified(width, u'0'); }

}  // namespace

QString FormatDateTime(const QString& pattern, TDateTime date, const FormatSettings& format) {
    const auto [year, month, day] = DecodeDate(date);
    const auto [hour, minute, second, millisecond] = DecodeTime(date);
    QString text;
    bool hourBefore = false;
    for (qsizetype i = 0; i < pattern.size();) {
        const QChar c = pattern[i];
        if (c == u'\'' || c == u'"') {
            const qsizetype end = pattern.indexOf(c, i + 1);
            text += pattern.mid(i + 1, (end < 0 ? pattern.size() : end) - i - 1);
            i = end < 0 ? pattern.size() : end + 1;
            continue;
        }
        qsizetype count = 1;
        while (i + count < pattern.size() && pattern[i + count].toLower() == c.toLower()) ++count;
        const int width = count >= 2 ? 2 : 1;
        QChar kind = c.toLower();
        if (kind == u'm' && hourBefore) kind = u'n';  // "hh:mm" means minutes
        switch (kind.unicode()) {
            case u'd':
                text += count <= 2   ? Padded(day, width)
                        : count == 3 ? DayNames()[DayOfWeek(date) - 1].left(3)
                                     : DayNames()[DayOfWeek(date) - 1];
                break;
            case u'm':
                text += count <= 2 || month == 0 ? Padded(month, width)
                        : count == 3             ? MonthNames()[month - 1].left(3)
                                                 : MonthNames()[month - 1];
                break;
            case u'y': text += count <= 2 ? Padded(year % 100, 2) : Padded(year, 4); break;
            case u'h': text += Padded(hour, width); break;
            case u'n': text += Padded(minute, width); break;
            case u's': text += Padded(second, width); break;
            case u'z': text += Padded(millisecond, count >= 3 ? 3 : 1); break;
            case u'/': text += QString(count, format.dateSeparator); break;
            case u':': text += QString(count, format.timeSeparator); break;
            default: text += pattern.mid(i, count); break;
        }
        if (kind.isLetter()) hourBefore = kind == u'h';
        i += count;
    }
    return text;
}

QString DateToText(TDateTime date, const FormatSettings& format) {
    return FormatDateTime(format.shortDateFormat, date, format);
}

namespace {

std::vector<int> NumbersIn(QStringView text, bool& onlyNumbers) {
    std::vector<int> numbers;
    onlyNumbers = true;
    bool inNumber = false;
    for (const QChar c : text) {
        if (c >= u'0' && c <= u'9') {
            if (!inNumber) numbers.push_back(0);
            if (numbers.back() > 99999999) onlyNumbers = false;
            else numbers.back() = numbers.back() * 10 + (c.unicode() - u'0');
            inNumber = true;
        } else {
            if (c.isLetter()) onlyNumbers = false;
            inNumber = false;
        }
    }
    return numbers;
}

std::optional<double> ParseTime(QStringView text) {
    bool plain = true;
    std::vector<int> numbers = NumbersIn(text, plain);
    if (!plain || numbers.size() < 2 || numbers.size() > 4) return std::nullopt;
    numbers.resize(4);
    if (numbers[0] > 23 || numbers[1] > 59 || numbers[2] > 59 || numbers[3] > 999) return std::nullopt;
    return EncodeTime(numbers[0], numbers[1], numbers[2], numbers[3]);
}

}  // namespace

std::optional<TDateTime> ParseDate(QStringView text, const FormatSettings& format) {
    text = text.trimmed();
    const qsizetype blank = text.indexOf(u' ');
    std::optional<double> time = 0.0;
    if (blank > 0) {
        time = ParseTime(text.sliced(blank + 1));
        text = text.first(blank);
    }
    for (const QChar c : text)
        if (!(c >= u'0' && c <= u'9') && c != format.dateSeparator) return std::nullopt;

    bool plain = true;
    const std::vector<int> numbers = NumbersIn(text, plain);
    if (!time || !plain || numbers.size() < 2 || numbers.size() > 3 || text.count(format.dateSeparator) + 1 != qsizetype(numbers.size()))
        return std::nullopt;

    // The order in which day, month and year first stand in the format.
    QString order;
    for (const QChar c : format.shortDateFormat.toLower())
        if (u"dmy"_s.contains(c) && !order.contains(c)) order.append(c);
    if (order.size() != 3) order = u"dmy"_s;
    if (numbers.size() == 2) order.remove(u'y');

    const int thisYear = DecodeDate(Today()).year;
    DateParts date{thisYear, 0, 0};
    for (int i = 0; i < int(numbers.size()); ++i) {
        if (order[i] == u'd') date.day = numbers[size_t(i)];
        if (order[i] == u'm') date.month = numbers[size_t(i)];
        if (order[i] == u'y') date.year = numbers[size_t(i)];
    }
    if (numbers.size() == 3 && date.year < 100) {
        const int from = format.twoDigitYearWindow > 0 ? thisYear - format.twoDigitYearWindow : thisYear / 100 * 100;
        date.year += from / 100 * 100;
        if (format.twoDigitYearWindow > 0 && date.year < from) date.year += 100;
    }
    if (!IsValidDate(date.year, date.month, date.day)) return std::nullopt;
    const TDateTime day = EncodeDate(date.year, date.month, date.day);
    return day < 0 ? day - *time : day + *time;
}

TDateTime TextToDate(QStringView text, const FormatSettings& format) {
    if (const auto date = ParseDate(text, format)) return *date;
    throw EConvertError(u"'%1' is not a valid date"_s.arg(text));
}

QString DateToIso(TDateTime date) {
    const auto [year, month, day] = DecodeDate(date);
    const auto [hour, minute, second, millisecond] = DecodeTime(date);
    QString text = Padded(year, 4) + u'-' + Padded(month, 2) + u'-' + Padded(day, 2);
    if (hour || minute || second || millisecond)
        text += u' ' + Padded(hour, 2) + u':' + Padded(minute, 2) + u':' + Padded(second, 2);
    if (millisecond) text += u'.' + Padded(millisecond, 3);
    return text;
}

std::optional<TDateTime> IsoToDate(QStringView text) {
    text = text.trimmed();
    if (text.size() < 10 || text[4] != u'-' || text[7] != u'-') return std::nullopt;
    const auto year = ParseInt(text.first(4));
    const auto month = ParseInt(text.sliced(5, 2));
    const auto day = ParseInt(text.sliced(8, 2));
    if (!year || !month || !day || !IsValidDate(int(*year), int(*month), int(*day))) return std::nullopt;
    const TDateTime date = EncodeDate(int(*year), int(*month), int(*day));
    if (text.size() == 10) return date;
    if (text[10] != u' ' && text[10] != u'T') return std::nullopt;
    const auto time = ParseTime(text.sliced(11));
    if (!time) return std::nullopt;
    return date < 0 ? date - *time : date + *time;
}
