/*
 * Turns numbers and dates into text and back, following the separators, names and orders of a
 * ScriptLocale. A thread-local pointer holds the locale set by the innermost ScriptLocaleScope;
 * CurrentScriptLocale reads it and supplies the default argument of the format and parse
 * functions. Numbers pass through a plain form with a point in both directions, and the locale's
 * separators are exchanged at the edge. Dates are rounded to whole seconds by DecodeScriptDate
 * before they are written. To read one, DateReader first collects numbers, a month name and a
 * time, then tries orders of day, month and year until one is valid.
 */
#include "platform/script/script_text.h"

#include <charconv>
#include <cmath>
#include <tuple>

#include "platform/runtime/clock.h"

namespace {

// Null while no ScriptLocaleScope exists in this thread. The pointer does not own the locale.
thread_local const ScriptLocale* currentLocale = nullptr;

bool IsDigit(QChar c) { return c >= u'0' && c <= u'9'; }

// Leaves `format` at its defaults; OfProcess replaces it with the settings of the process.
ScriptLocale MakeTurkishLocale() {
    ScriptLocale locale;
    locale.id = 1055;
    locale.currency = u"₺"_s;
    // The months only need a first of January, but the weekdays need a Sunday, so that index 0 of
    // both day lists is Sunday.
    constexpr TDateTime sunday = 44927;  // 1 January 2023
    for (int month = 0; month < 12; ++month) locale.months += FormatDateTime(u"mmmm"_s, AddMonths(sunday, month));
    for (int day = 0; day < 7; ++day) {
        locale.days += FormatDateTime(u"dddd"_s, sunday + day);
        locale.shortDays += FormatDateTime(u"ddd"_s, sunday + day);
    }
    locale.firstDayOfWeek = 2;
    return locale;
}

}  // namespace

const ScriptLocale& ScriptLocale::American() {
    // Built once and kept until the program ends, so references and pointers to it stay valid.
    static const ScriptLocale locale = [] {
        ScriptLocale american;
        american.id = 1033;
        // The values follow the member order of FormatSettings, so a change of that order must be
        // repeated here.
        american.format = {u'.', u',', u'/', u':', u"m/d/yyyy"_s, u"h:nn"_s, u"h:nn:ss"_s, 50};
        american.twelveHours = true;
        american.currency = u"$"_s;
        american.months = {u"January"_s, u"February"_s, u"March"_s,     u"April"_s,   u"May"_s,      u"June"_s,
                           u"July"_s,    u"August"_s,   u"September"_s, u"October"_s, u"November"_s, u"December"_s};
        american.days = {u"Sunday"_s,   u"Monday"_s, u"Tuesday"_s, u"Wednesday"_s,
                         u"Thursday"_s, u"Friday"_s, u"Saturday"_s};
        for (const QString& day : american.days) american.shortDays += day.first(3);
        return american;
    }();
    return locale;
}

// The names are made only once, but the format is fetched on each call, so a later change of the
// process settings shows up in the next result.
ScriptLocale ScriptLocale::OfProcess() {
    static const ScriptLocale turkish = MakeTurkishLocale();
    ScriptLocale locale = turkish;
    locale.format = ProcessFormat();
    return locale;
}

// An empty name or "0" selects the locale of the process. An unknown name gives nullopt, which
// leaves the reaction to the caller.
std::optional<ScriptLocale> ScriptLocale::Find(QStringView name) {
    if (name == u"0" || name.isEmpty()) return OfProcess();
    if (name == u"1055" || SameName(name, u"tr") || SameName(name, u"tr-tr")) return MakeTurkishLocale();
    if (name == u"1033" || SameName(name, u"en") || SameName(name, u"en-us")) return American();
    return std::nullopt;
}

const ScriptLocale& CurrentScriptLocale() {
    if (currentLocale) return *currentLocale;
    // The copy is refreshed on each call without a scope. The returned reference therefore always
    // means the same object of this thread, and a later call overwrites what an earlier caller
    // still refers to.
    thread_local ScriptLocale ofProcess;
    return ofProcess = ScriptLocale::OfProcess();
}

// Stores the address and not a copy, so the locale must outlive the scope. Nested scopes each
// remember their predecessor and must end in reverse order, as local variables do.
ScriptLocaleScope::ScriptLocaleScope(const ScriptLocale& locale) : previousLocale_(currentLocale) {
    currentLocale = &locale;
}
ScriptLocaleScope::~ScriptLocaleScope() { currentLocale = previousLocale_; }

QString FormatScriptNumber(double value, int digits, const ScriptLocale& locale) {
    // Negative zero also equals 0, so it is written without a sign.
    if (value == 0) return u"0"_s;
    const auto written = [&](std::chars_format format, int precision) {
        char buffer[64];
        const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, format, precision);
        return QString::fromLatin1(buffer, end.ptr - buffer);
    };
    // The general format drops trailing zeros and changes to an exponent once the number has more
    // than `digits` places before the point: with 15 digits, 1e15 becomes "1e+15".
    QString text = written(std::chars_format::general, digits);
    // The general format would already use an exponent below 0.0001. Here the places after the
    // point decide instead. With 15 digits, 0.00001234 is 1.234e-05 without its trailing zeros: 3
    // decimals plus 5 make 8 places, so it is written as 0.00001234. One thirtieth would need 14 +
    // 2 = 16 places and becomes 3.33333333333333E-02.
    if (std::fabs(value) < 1) {
        const QString scientific = written(std::chars_format::scientific, digits - 1);
        const qsizetype mark = scientific.indexOf(u'e');
        qsizetype end = mark;
        while (scientific[end - 1] == u'0') --end;
        const int decimals = int(end - scientific.indexOf(u'.') - 1);
        const int places = decimals - QStringView(scientific).sliced(mark + 1).toInt();
        // Without decimals `end` stands just after the point, and end - 1 drops the point too:
        // "1.00000000000000e-20" becomes "1e-20".
        text = places <= digits ? written(std::chars_format::fixed, places)
                                : scientific.first(decimals ? end : end - 1) + scientific.sliced(mark);
    }
    for (QChar& c : text) {
        if (c == u'.') c = locale.format.decimalSeparator;
        if (c == u'e') c = u'E';
    }
    return text;
}

namespace {

// Returns nullopt both for ordinary numbers and for broken based ones. The latter still fail in
// ParseScriptNumber, because its scan stops at the & before it has seen a digit.
std::optional<double> ParseBasedNumber(QStringView text) {
    if (text.size() < 3 || text[0] != u'&') return std::nullopt;
    const QChar letter = text[1].toLower();
    if (letter != u'h' && letter != u'o') return std::nullopt;
    const QStringView digits = text.sliced(2);
    // toUInt skips leading blanks and accepts a plus sign, so without this check "&H 1F" and
    // "&H+1F" would pass.
    if (!digits[0].isLetterOrNumber()) return std::nullopt;
    bool ok = false;
    const quint32 value = digits.toUInt(&ok, letter == u'h' ? 16 : 8);
    if (!ok) return std::nullopt;
    // The 32 bits are read as a signed number: &HFFFFFFFF is 4294967295 as quint32 and becomes -1.
    return double(qint32(value));
}

}  // namespace

// Strips brackets, signs and currency from the outside in, rewrites the rest with a point and
// without grouping, and gives that to from_chars. With a decimal comma and the currency ₺,
// "(₺1.234,50)" becomes "1234.50" and the result is -1234.5.
std::optional<double> ParseScriptNumber(QStringView text, const ScriptLocale& locale) {
    text = text.trimmed();
    if (const auto based = ParseBasedNumber(text)) return based;

    bool negative = false;
    // Only one sign is taken. Any further one stays in the text and makes the scan fail, as in
    // "-5-".
    bool signedAlready = false;
    const auto readSign = [&](QStringView& from, bool atFront) {
        if (from.isEmpty() || signedAlready) return;
        const QChar c = atFront ? from.front() : from.back();
        if (c != u'-' && c != u'+') return;
        signedAlready = true;
        negative = c == u'-';
        from = (atFront ? from.sliced(1) : from.chopped(1)).trimmed();
    };
    if (text.startsWith(u'(') && text.endsWith(u')') && text.size() > 2) {
        // Brackets count as the sign, so "(-5)" is rejected.
        negative = signedAlready = true;
        text = text.sliced(1).chopped(1).trimmed();
    }
    readSign(text, true);
    if (!locale.currency.isEmpty() && text.startsWith(locale.currency))
        text = text.sliced(locale.currency.size()).trimmed();
    if (!locale.currency.isEmpty() && text.endsWith(locale.currency))
        text = text.chopped(locale.currency.size()).trimmed();
    // A second look at the front, since the sign may follow the currency: both "-₺5" and "₺-5" are
    // read.
    readSign(text, true);
    if (!text.isEmpty() && (text.back() == u'-' || text.back() == u'+')) readSign(text, false);

    QByteArray plain;
    bool hasDigit = false;
    bool afterPoint = false;
    qsizetype i = 0;
    // Stops at the first character that cannot belong to the digits. A thousand separator is
    // dropped only after a digit and before the decimal separator.
    for (; i < text.size(); ++i) {
        const QChar c = text[i];
        if (IsDigit(c)) {
            plain.append(char(c.unicode()));
            hasDigit = true;
        } else if (c == locale.format.decimalSeparator && !afterPoint) {
            plain.append('.');
            afterPoint = true;
        } else if (c != locale.format.thousandSeparator || afterPoint || !hasDigit) {
            break;
        }
    }
    if (!hasDigit) return std::nullopt;
    if (i < text.size()) {
        QStringView exponent = text.sliced(i + 1);
        // The letter d also marks an exponent: "1d3" is 1000. from_chars knows only e, so the
        // exponent is written anew below.
        if (text[i].toLower() != u'e' && text[i].toLower() != u'd') return std::nullopt;
        const bool down = exponent.startsWith(u'-');
        if (down || exponent.startsWith(u'+')) exponent = exponent.sliced(1);
        if (exponent.isEmpty() || exponent.size() > 4) return std::nullopt;
        for (const QChar c : exponent)
            if (!IsDigit(c)) return std::nullopt;
        plain += down ? "e-" : "e";
        plain += exponent.toLatin1();
    }
    // Gives a text like ",5" the form "0.5", on which the test for tiny numbers below relies.
    if (plain.startsWith('.')) plain.prepend('0');
    double value = 0;
    const auto result = std::from_chars(plain.constData(), plain.constData() + plain.size(), value);
    // from_chars leaves `value` untouched when the number is out of range, so the text must tell
    // which end was passed: 1e-400 becomes 0 and 1e400 infinity. Callers thus get an infinite
    // value and not nullopt.
    if (result.ec == std::errc::result_out_of_range) {
        const bool isTiny = plain.contains('e') ? plain.contains("e-") : plain.startsWith("0.");
        value = isTiny ? 0 : HUGE_VAL;
    }
    return negative ? -value : value;
}

// The whole part is the day and the size of the fraction is the time, also for negative values:
// -1.25 is day -1, 29 December 1899, at 06:00, because 0.25 * 86400 = 21600 seconds.
ScriptMoment DecodeScriptDate(TDateTime date) {
    double day = std::trunc(date);
    qint64 seconds = std::llround(std::fabs(date - day) * 86400);
    // Rounding can reach a full day: 0.999999 gives 86400 seconds, which becomes midnight of day
    // 1. Without the carry the hour would be 24.
    if (seconds >= 86400) {
        seconds -= 86400;
        day += 1;
    }
    return {DecodeDate(day), int(seconds / 3600), int(seconds / 60 % 60), int(seconds % 60)};
}

// Reverses the split in DecodeScriptDate. Day -1 and 0.25 give -1.25; adding would give -0.75,
// which reads as 18:00 on day 0.
TDateTime JoinDateAndTime(double day, double time) { return day < 0 ? day - time : day + time; }

// Years outside 0 to 99 come back unchanged, so a full year may be passed too.
int ToFourDigitYear(int year) { return year < 0 || year > 99 ? year : year < 30 ? year + 2000 : year + 1900; }

QString FormatScriptTime(TDateTime date, const ScriptLocale& locale) {
    const ScriptMoment moment = DecodeScriptDate(date);
    // Formats only the time, rounded to whole seconds. Rounding up to midnight must not show the next day.
    const double time = EncodeTime(moment.hour, moment.minute, moment.second);
    if (!locale.twelveHours) return FormatDateTime(locale.format.longTimeFormat, time, locale.format);
    // The clock has no hour 0: hour 0 is written as 12 AM, 12 as 12 PM and 13 as 1 PM.
    return u"%1:%2:%3 %4"_s.arg(moment.hour % 12 ? moment.hour % 12 : 12)
        .arg(moment.minute, 2, 10, QChar(u'0'))
        .arg(moment.second, 2, 10, QChar(u'0'))
        .arg(moment.hour < 12 ? u"AM"_s : u"PM"_s);
}

QString FormatScriptDate(TDateTime date, const ScriptLocale& locale) {
    const ScriptMoment moment = DecodeScriptDate(date);
    const bool hasTime = moment.hour || moment.minute || moment.second;
    // Encoded from the rounded moment, not cut from `date`, so a time that rounds up to midnight
    // is written as the next day without a time.
    const double day = EncodeDate(moment.date.year, moment.date.month, moment.date.day);
    // Day 0 means that there is no date, so midnight on day 0 is still written as a time and never
    // as empty text.
    if (day == 0) return FormatScriptTime(date, locale);
    const QString text = DateToText(day, locale.format);
    return hasTime ? text + u' ' + FormatScriptTime(date, locale) : text;
}

namespace {

// Reads a date piece by piece: numbers, names and the separators between them.
class DateReader {
public:
    // Keeps a view and a reference, so the text and the locale must outlive the reader.
    DateReader(QStringView text, const ScriptLocale& locale) : text_(text.trimmed()), locale_(locale) {}

    std::optional<TDateTime> Read() {
        constexpr qsizetype longestDate = 100;
        if (text_.isEmpty() || text_.size() > longestDate) return std::nullopt;
        while (at_ < text_.size())
            if (!ReadPiece()) return std::nullopt;
        const auto time = EncodeTimeOfDay();
        if (!time) return std::nullopt;
        // A time alone is a value on day 0. A weekday alone gives neither a date nor a time and is
        // refused.
        if (numbers_.empty() && !month_) return hour_ < 0 ? std::nullopt : time;
        const auto day = EncodeDay();
        if (!day) return std::nullopt;
        return JoinDateAndTime(*day, *time);
    }

private:
    struct Number {
        int value;
        bool isYear;  // only a year has more than two digits
    };

    bool ReadPiece() {
        const QChar c = text_[at_];
        if (IsDigit(c)) return ReadNumber();
        if (c.isLetter()) return ReadWord();
        ++at_;
        if (c.isSpace()) return true;
        const bool isSeparator = c == u'/' || c == u'-' || c == u'.' || c == locale_.format.dateSeparator;
        // A separator needs a number before it and something after it, so "/5" and "5/" fail. A
        // comma counts only once a month name was read, as in "March 5, 2023".
        return !numbers_.empty() && (isSeparator || (c == u',' && month_)) && at_ < text_.size();
    }

    // Fails when there is no digit, or more than `maxDigits`, instead of cutting the number short.
    std::optional<int> ReadDigits(int maxDigits) {
        int value = 0;
        int count = 0;
        for (; at_ < text_.size() && IsDigit(text_[at_]); ++at_, ++count) {
            if (count == maxDigits) return std::nullopt;
            value = value * 10 + text_[at_].digitValue();
        }
        return count ? std::optional(value) : std::nullopt;
    }

    bool ReadNumber() {
        const qsizetype from = at_;
        const auto value = ReadDigits(4);
        if (!value) return false;
        // Only the character after the number shows that it was an hour; it then must not enter
        // numbers_.
        if (at_ < text_.size() && text_[at_] == locale_.format.timeSeparator) return ReadTime(*value);
        numbers_.push_back({*value, at_ - from > 2});
        return numbers_.size() <= 3;
    }

    // Called with at_ on the separator after the hour, so minutes are required and seconds
    // optional: "10:30" is read, "10:" is not. A second time in the same text fails.
    // EncodeTimeOfDay checks the ranges.
    bool ReadTime(int hour) {
        if (hour_ >= 0) return false;
        hour_ = hour;
        for (int* part : {&minute_, &second_}) {
            if (at_ >= text_.size() || text_[at_] != locale_.format.timeSeparator) break;
            ++at_;
            const auto value = ReadDigits(2);
            if (!value) return false;
            *part = *value;
        }
        return true;
    }

    bool ReadWord() {
        const qsizetype from = at_;
        while (at_ < text_.size() && text_[at_].isLetter()) ++at_;
        const QStringView word = text_.sliced(from, at_ - from);
        if (SameName(word, u"AM") || SameName(word, u"PM")) return ReadHalfOfDay(SameName(word, u"PM"));
        if (at_ < text_.size() && text_[at_] == u'.') ++at_;
        // The script's own names come first, then the English ones, so "March" is read in any
        // locale. Weekday names are skipped and not compared with the date.
        for (const ScriptLocale* locale : {&locale_, &ScriptLocale::American()}) {
            if (const int month = IndexOf(locale->months, word)) {
                if (month_) return false;
                month_ = month;
                return true;
            }
            if (IndexOf(locale->days, word) || IndexOf(locale->shortDays, word)) return true;
        }
        return false;
    }

    bool ReadHalfOfDay(bool afternoon) {
        if (hour_ < 0) {  // "10 PM"
            if (numbers_.empty() || numbers_.back().isYear) return false;
            // The last number was the hour and must leave numbers_, or it would be taken for a
            // part of the date.
            hour_ = numbers_.back().value;
            numbers_.pop_back();
        }
        // A 24-hour value keeps its meaning: "15:30 PM" stays 15:30. Below, 12 AM becomes 0 and 12
        // PM stays 12.
        if (hour_ > 12) return true;
        hour_ = hour_ % 12 + (afternoon ? 12 : 0);
        return true;
    }

    // Returns the position of a name, from 1 on, or 0. `word` is the whole name or its first three letters.
    static int IndexOf(const QStringList& names, QStringView word) {
        // Each name needs at least three characters, since first(3) requires them. The first match
        // wins.
        for (int i = 0; i < names.size(); ++i)
            if (CompareTurkishIgnoringCase(word, names[i]) == 0 ||
                (word.size() == 3 && CompareTurkishIgnoringCase(word, QStringView(names[i]).first(3)) == 0))
                return i + 1;
        return 0;
    }

    std::optional<double> EncodeTimeOfDay() const {
        if (hour_ > 23 || minute_ > 59 || second_ > 59) return std::nullopt;
        return hour_ < 0 ? 0 : EncodeTime(hour_, minute_, second_);
    }

    std::optional<TDateTime> EncodeDay() const {
        if (month_) return EncodeDateWithMonthName();
        if (numbers_.size() == 3) return EncodeThreeNumbers();
        if (numbers_.size() == 2) return EncodeTwoNumbers();
        // One number without a month name is no date.
        return std::nullopt;
    }

    static std::optional<TDateTime> Encode(const Number& year, int month, const Number& day) {
        if (day.isYear) return std::nullopt;
        const int full = year.isYear ? year.value : ToFourDigitYear(year.value);
        // Rejects a year written with three or four digits but below 100, such as "0050".
        // EncodeDate is reached only with a valid date.
        if (full < 100 || !IsValidDate(full, month, day.value)) return std::nullopt;
        return EncodeDate(full, month, day.value);
    }
    static std::optional<TDateTime> Encode(const Number& year, const Number& month, const Number& day) {
        return month.isYear ? std::nullopt : Encode(year, month.value, day);
    }
    static Number ThisYear() { return {DecodeDate(Today()).year, true}; }

    // The day is tried before the year. "5 March" is in this year, but in "March 45" no day fits,
    // so it means 1 March 1945.
    std::optional<TDateTime> EncodeDateWithMonthName() const {
        if (numbers_.size() == 2) {
            if (const auto date = Encode(numbers_[1], month_, numbers_[0])) return date;
            return Encode(numbers_[0], month_, numbers_[1]);
        }
        if (numbers_.size() != 1) return std::nullopt;
        if (const auto date = Encode(ThisYear(), month_, numbers_[0])) return date;
        return Encode(numbers_[0], month_, {1, false});
    }

    bool IsMonthFirst() const { return locale_.format.shortDateFormat.startsWith(u'm', Qt::CaseInsensitive); }

    std::optional<TDateTime> EncodeThreeNumbers() const {
        const auto& [a, b, c] = std::tie(numbers_[0], numbers_[1], numbers_[2]);
        if (a.isYear) return Encode(a, b, c);
        // The country's order comes first, then day and month swapped, then the year in front.
        // With the month first, "13/2/2023" has no month 13 and becomes 13 February; "45/3/5" fits
        // only as 5 March 1945.
        if (const auto date = IsMonthFirst() ? Encode(c, a, b) : Encode(c, b, a)) return date;
        if (const auto date = IsMonthFirst() ? Encode(c, b, a) : Encode(c, a, b)) return date;
        return Encode(a, b, c);
    }

    std::optional<TDateTime> EncodeTwoNumbers() const {
        const auto& [a, b] = std::tie(numbers_[0], numbers_[1]);
        // Day and month of this year go before month and year. "3/2023" fails as a day and month,
        // because 2023 can be neither, and becomes 1 March 2023.
        if (const auto date = IsMonthFirst() ? Encode(ThisYear(), a, b) : Encode(ThisYear(), b, a)) return date;
        if (const auto date = IsMonthFirst() ? Encode(ThisYear(), b, a) : Encode(ThisYear(), a, b)) return date;
        if (const auto date = Encode(b, a, {1, false})) return date;
        return Encode(a, b, {1, false});
    }

    QStringView text_;
    const ScriptLocale& locale_;
    qsizetype at_ = 0;
    std::vector<Number> numbers_;
    int month_ = 0;  // given by name
    // -1 means that no time was read, which differs from midnight.
    int hour_ = -1;
    int minute_ = 0;
    int second_ = 0;
};

}  // namespace

// A reader keeps its position and its findings, so each text needs a new one.
std::optional<TDateTime> ParseScriptDate(QStringView text, const ScriptLocale& locale) {
    return DateReader(text, locale).Read();
}
