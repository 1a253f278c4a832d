/*
 * Implements the script functions that read, build, shift, compare and name dates and times. A
 * date arrives as a number of days with the time as its fraction; Moment splits it into whole days
 * and seconds, the arithmetic runs on integers, and DateFromSeconds or NormalizeDate turns the
 * result back into a date. DateAdd, DateDiff and DatePart share the interval names of IntervalOf,
 * and the week functions build on WeekdayOf and WeekStart. Functions that take a date answer Null
 * with Null.
 */
#include <cmath>

#include "platform/runtime/clock.h"
#include "platform/script/intrinsics.h"

namespace {

constexpr qint64 SecondsOfDay = 86400;

// A date and time as whole days and whole seconds, so that repeated calculations lose no fractions.
struct Moment {
    qint64 day = 0;
    qint64 second = 0;

    explicit Moment(TDateTime date) {
        const ScriptMoment moment = DecodeScriptDate(date);
        day = qint64(EncodeDate(moment.date.year, moment.date.month, moment.date.day));
        second = moment.hour * 3600 + moment.minute * 60 + moment.second;
    }
    // `second` counts forward from midnight before day 0 as well, so a later moment has a larger
    // result: 06:00 on day -1 is -86400 + 21600 = -64800.
    qint64 Seconds() const { return day * SecondsOfDay + second; }
};

Variant DateFromSeconds(qint64 seconds) {
    // Rounds down to the day before, because plain division would round towards 0: -1 gives day -1
    // with 86399 seconds left, and -86400 gives day -1 with none. The time is therefore never
    // negative.
    const qint64 day = seconds >= 0 ? seconds / SecondsOfDay : -((SecondsOfDay - 1 - seconds) / SecondsOfDay);
    const double time = double(seconds - day * SecondsOfDay) / SecondsOfDay;
    return Variant::Date(ToScriptDate(JoinDateAndTime(double(day), time)));
}

// `month` and `day` may lie outside their year or month, in both directions: month 13 is January of the next year.
TDateTime NormalizeDate(qint64 year, qint64 month, qint64 day) {
    // Counts months from year 0: year 2024 and month 13 give 24300, which is 2025 * 12 + 0 and so
    // January 2025.
    const qint64 months = year * 12 + month - 1;
    const qint64 normalYear = months / 12;
    // Refuses years below 1 and above 9999. Negative counts stop here as well, so the remainder
    // below is a valid month.
    if (months < 12 || normalYear > 9999) RaiseFault(ScriptFault::InvalidCall);
    // The day is added as a distance from the first of the month: day 0 of March 2024 is 29
    // February.
    return ToScriptDate(EncodeDate(int(normalYear), int(months % 12) + 1, 1) + double(day - 1));
}

// The functions here hide the runtime's function of the same name, hence ::Now. Going through
// Moment leaves whole seconds.
Variant Now(ScriptServices&, ScriptArguments) { return DateFromSeconds(Moment(::Now()).Seconds()); }
Variant Date(ScriptServices&, ScriptArguments) { return Variant::Date(Today()); }
// Seconds without a day give a time on day 0.
Variant Time(ScriptServices&, ScriptArguments) { return DateFromSeconds(Moment(::Now()).second); }
Variant Timer(ScriptServices&, ScriptArguments) {
    const double now = ::Now();
    return Variant::Single(float((now - std::floor(now)) * SecondsOfDay));
}

// `part` is a lambda from the table below. As a template argument it makes each of Year, Month,
// Day, Hour, Minute and Second a function of its own, which the table can store like the others.
template <auto part>
Variant ReadDatePart(ScriptServices&, ScriptArguments arguments) {
    const Variant date = PlainValue(arguments[0]);
    return date.IsNull() ? date : NumberOf(part(DecodeScriptDate(ToScriptDate(date))));
}

Variant DateSerial(ScriptServices&, ScriptArguments arguments) {
    // The year is completed before months and days are carried over, so that a carry starts from
    // the full year.
    return Variant::Date(NormalizeDate(ToFourDigitYear(arguments.Long(0)), arguments.Long(1), arguments.Long(2)));
}

Variant TimeSerial(ScriptServices&, ScriptArguments arguments) {
    // The 64-bit factors keep large arguments from overflowing. Parts may exceed their usual
    // range: 1 hour and 90 minutes are 9000 seconds, or 02:30.
    return DateFromSeconds(arguments.Long(0) * qint64(3600) + arguments.Long(1) * qint64(60) + arguments.Long(2));
}

Variant DateValue(ScriptServices&, ScriptArguments arguments) {
    const Variant date = PlainValue(arguments[0]);
    return date.IsNull() ? date : Variant::Date(std::trunc(ToScriptDate(date)));
}

Variant TimeValue(ScriptServices&, ScriptArguments arguments) {
    const Variant date = PlainValue(arguments[0]);
    return date.IsNull() ? date : DateFromSeconds(Moment(ToScriptDate(date)).second);
}

// The order matters: DateAdd treats what comes after Month as a fixed number of seconds.
enum class Interval { Year, Quarter, Month, DayOfYear, Day, Weekday, Week, Hour, Minute, Second };

Interval IntervalOf(ScriptArguments arguments) {
    static const std::pair<QString, Interval> intervals[] = {
        {u"yyyy"_s, Interval::Year},   {u"q"_s, Interval::Quarter}, {u"m"_s, Interval::Month},
        {u"y"_s, Interval::DayOfYear}, {u"d"_s, Interval::Day},     {u"w"_s, Interval::Weekday},
        {u"ww"_s, Interval::Week},     {u"h"_s, Interval::Hour},    {u"n"_s, Interval::Minute},
        {u"s"_s, Interval::Second},
    };
    const QString text = arguments.Text(0);
    // The names ignore case. "m" is the month and "n" the minute; an unknown name raises a fault.
    for (const auto& [name, interval] : intervals)
        if (SameName(name, text)) return interval;
    RaiseFault(ScriptFault::InvalidCall);
}

// The default stands for the intervals of one day: DayOfYear, Day and Weekday. Years, quarters and
// months have no fixed length, so callers must handle them before.
int SecondsOf(Interval interval) {
    switch (interval) {
        case Interval::Hour: return 3600;
        case Interval::Minute: return 60;
        case Interval::Second: return 1;
        case Interval::Week: return 7 * int(SecondsOfDay);
        default: return int(SecondsOfDay);
    }
}

Variant DateAdd(ScriptServices&, ScriptArguments arguments) {
    const Interval interval = IntervalOf(arguments);
    const qint64 count = ToLong(std::trunc(ToNumber(arguments[1])));  // a fraction is cut off: 7.5 hours are 7
    const Variant date = PlainValue(arguments[2]);
    if (date.IsNull()) return date;
    const TDateTime from = ToScriptDate(date);
    const int months = interval == Interval::Year ? 12 : interval == Interval::Quarter ? 3 : 1;
    // "y", "d" and "w" each add single days here, and "ww" adds 7. The time of day can carry over
    // into another date.
    if (interval > Interval::Month) return DateFromSeconds(Moment(from).Seconds() + count * SecondsOf(interval));

    const DateParts start = DecodeScriptDate(from).date;
    const DateParts month = DecodeDate(NormalizeDate(start.year, start.month + count * months, 1));
    // The target month is found from its first day, and only then is the day cut to the month's
    // length: 31 January 2024 plus one month is 29 February. Adding to the 31st directly would
    // spill into March.
    const int day = std::min(start.day, DaysInMonth(month.year, month.month));
    return DateFromSeconds(qint64(EncodeDate(month.year, month.month, day)) * SecondsOfDay + Moment(from).second);
}

int FirstDayOfWeek(ScriptServices& services, ScriptArguments arguments, int index) {
    const int first = arguments.Long(index, 1);
    if (first < 0 || first > 7) RaiseFault(ScriptFault::InvalidCall);
    // 0 asks for the first day of the locale, while a missing argument means 1.
    return first ? first : services.Locale.firstDayOfWeek;
}

// Numbers the days from 1 at the chosen first day: when DayOfWeek is 1 and the week starts with 2,
// the result is (1 - 2 + 7) % 7 + 1 = 7. WeekStart then goes back 6 days.
int WeekdayOf(qint64 day, int firstDayOfWeek) { return (DayOfWeek(double(day)) - firstDayOfWeek + 7) % 7 + 1; }
qint64 WeekStart(qint64 day, int firstDayOfWeek) { return day - WeekdayOf(day, firstDayOfWeek) + 1; }

// Rounds down for a positive b: -1 / 60 gives -1 instead of 0. Units before day 0 are then as long
// as those after it.
qint64 FloorDivide(qint64 a, qint64 b) { return a / b - (a % b < 0); }

Variant DateDiff(ScriptServices& services, ScriptArguments arguments) {
    const Interval interval = IntervalOf(arguments);
    const Variant first = PlainValue(arguments[1]);
    const Variant second = PlainValue(arguments[2]);
    const int firstDay = FirstDayOfWeek(services, arguments, 3);
    if (first.IsNull() || second.IsNull()) return Variant::Null();
    const Moment from(ToScriptDate(first));
    const Moment to(ToScriptDate(second));
    const DateParts a = DecodeDate(double(from.day));
    const DateParts b = DecodeDate(double(to.day));
    // Mostly counts the borders between the dates, not the time that has passed: 31 December to 1
    // January is one year, one quarter and one month.
    const auto difference = [&]() -> qint64 {
        switch (interval) {
            case Interval::Year: return b.year - a.year;
            case Interval::Quarter: return (b.year - a.year) * 4 + (b.month - 1) / 3 - (a.month - 1) / 3;
            case Interval::Month: return (b.year - a.year) * 12 + b.month - a.month;
            // Counts full spans of 7 days, so 13 days give 1. Week counts the week starts passed,
            // so two neighbouring days can already give 1.
            case Interval::Weekday: return (to.day - from.day) / 7;
            case Interval::Week: return (WeekStart(to.day, firstDay) - WeekStart(from.day, firstDay)) / 7;
            default: break;
        }
        const int seconds = SecondsOf(interval);
        // Each side is divided on its own, so 10:59 to 11:00 is one hour; dividing the difference
        // would give 0.
        return FloorDivide(to.Seconds(), seconds) - FloorDivide(from.Seconds(), seconds);
    }();
    // Seconds reach this limit after about 68 years.
    if (difference > INT_MAX || difference < INT_MIN) RaiseFault(ScriptFault::Overflow);
    return int(difference);
}

enum FirstWeek { WithFirstOfJanuary = 1, WithFourDays, FullWeek };

// Returns the day on which week 1 starts, which may lie in December. If January 1 is the third day
// of its week, two days of that week are in December: the four-day rule accepts the week, but
// FullWeek moves on to the next one.
qint64 StartOfFirstWeek(int year, int firstDay, int rule) {
    const qint64 january = qint64(EncodeDate(year, 1, 1));
    const qint64 start = WeekStart(january, firstDay);
    const qint64 maxDecemberDays = rule == FullWeek       ? 0
                                   : rule == WithFourDays ? 3
                                                          : 6;  // days of that week that may be in December
    return january - start > maxDecemberDays ? start + 7 : start;
}

int WeekOfYear(qint64 day, int firstDay, int rule) {
    int year = DecodeDate(double(day)).year;
    // Under the four-day rule, the last days of December can belong to week 1 of the next year.
    // Year 9999 is left out, because the check would need year 10000.
    if (rule == WithFourDays && year < 9999 && day >= StartOfFirstWeek(year + 1, firstDay, rule)) return 1;
    // Days before week 1 belong to the last week of the year before and are counted from that
    // year's start.
    if (day < StartOfFirstWeek(year, firstDay, rule)) --year;
    return int(WeekStart(day, firstDay) - StartOfFirstWeek(year, firstDay, rule)) / 7 + 1;
}

Variant DatePart(ScriptServices& services, ScriptArguments arguments) {
    const Interval interval = IntervalOf(arguments);
    const Variant value = PlainValue(arguments[1]);
    const int firstDay = FirstDayOfWeek(services, arguments, 2);
    // 0 and negative values count as the first rule. The rule and the first day are checked before
    // the date, so a wrong one raises a fault even when the date is Null.
    const int rule = std::max(arguments.Long(3, WithFirstOfJanuary), 1);
    if (rule > FullWeek) RaiseFault(ScriptFault::InvalidCall);
    if (value.IsNull()) return value;
    const TDateTime date = ToScriptDate(value);
    const ScriptMoment moment = DecodeScriptDate(date);
    const qint64 day = Moment(date).day;
    switch (interval) {
        case Interval::Year: return NumberOf(moment.date.year);
        case Interval::Quarter: return NumberOf((moment.date.month - 1) / 3 + 1);
        case Interval::Month: return NumberOf(moment.date.month);
        // The first of January is day 1, hence the added 1.
        case Interval::DayOfYear: return NumberOf(day - qint64(EncodeDate(moment.date.year, 1, 1)) + 1);
        case Interval::Day: return NumberOf(moment.date.day);
        case Interval::Weekday: return NumberOf(WeekdayOf(day, firstDay));
        case Interval::Week: return NumberOf(WeekOfYear(day, firstDay, rule));
        case Interval::Hour: return NumberOf(moment.hour);
        case Interval::Minute: return NumberOf(moment.minute);
        case Interval::Second: return NumberOf(moment.second);
    }
    return {};
}

Variant Weekday(ScriptServices& services, ScriptArguments arguments) {
    const Variant date = PlainValue(arguments[0]);
    const int firstDay = FirstDayOfWeek(services, arguments, 1);
    return date.IsNull() ? date : NumberOf(WeekdayOf(Moment(ToScriptDate(date)).day, firstDay));
}

Variant MonthName(ScriptServices& services, ScriptArguments arguments) {
    const int month = arguments.Long(0);
    if (month < 1 || month > 12) RaiseFault(ScriptFault::InvalidCall);
    const QString name = services.Locale.months[month - 1];
    // The short form is the first three letters of the full name, whereas WeekdayName takes its
    // short names from the locale.
    return arguments.Flag(1) ? name.left(3) : name;
}

Variant WeekdayName(ScriptServices& services, ScriptArguments arguments) {
    const int day = arguments.Long(0);
    const int firstDay = FirstDayOfWeek(services, arguments, 2);
    if (day < 1 || day > 7) RaiseFault(ScriptFault::InvalidCall);
    const bool isShort = arguments.Flag(1);
    // `day` counts from the chosen first day, but the lists have a fixed start: with first day 2,
    // day 1 reads index 1 and day 7 wraps round to index 0.
    return (isShort ? services.Locale.shortDays : services.Locale.days)[(day + firstDay - 2) % 7];
}

}  // namespace

IntrinsicList DateIntrinsics() {
    static const Intrinsic functions[] = {
        {u"Date"_s, 0, 0, Date},
        {u"DateAdd"_s, 3, 3, DateAdd},
        {u"DateDiff"_s, 3, 5, DateDiff},
        {u"DatePart"_s, 2, 4, DatePart},
        {u"DateSerial"_s, 3, 3, DateSerial},
        {u"DateValue"_s, 1, 1, DateValue},
        {u"Day"_s, 1, 1, ReadDatePart<[](const ScriptMoment& moment) { return moment.date.day; }>},
        {u"Hour"_s, 1, 1, ReadDatePart<[](const ScriptMoment& moment) { return moment.hour; }>},
        {u"Minute"_s, 1, 1, ReadDatePart<[](const ScriptMoment& moment) { return moment.minute; }>},
        {u"Month"_s, 1, 1, ReadDatePart<[](const ScriptMoment& moment) { return moment.date.month; }>},
        {u"MonthName"_s, 1, 2, MonthName},
        {u"Now"_s, 0, 0, Now},
        {u"Second"_s, 1, 1, ReadDatePart<[](const ScriptMoment& moment) { return moment.second; }>},
        {u"Time"_s, 0, 0, Time},
        {u"Timer"_s, 0, 0, Timer},
        {u"TimeSerial"_s, 3, 3, TimeSerial},
        {u"TimeValue"_s, 1, 1, TimeValue},
        {u"Weekday"_s, 1, 2, Weekday},
        {u"WeekdayName"_s, 1, 3, WeekdayName},
        {u"Year"_s, 1, 1, ReadDatePart<[](const ScriptMoment& moment) { return moment.date.year; }>},
    };
    return functions;
}
