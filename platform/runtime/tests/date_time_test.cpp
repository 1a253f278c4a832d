/*
 * Checks dates held as doubles, whose whole part counts days and whose fraction is the time of
 * day. The tests go from encoding and decoding through month arithmetic to patterns, typed input
 * and ISO text, mostly as tables of cases run in a loop. Cases that depend on the current date
 * freeze the clock first. Many comparisons of doubles are exact, so a result that is off by a
 * rounding error fails.
 */
#include "platform/runtime/date_time.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/runtime/clock.h"
#include "platform/runtime/exceptions.h"

TEST(DateTime, DaysAreCountedFrom30December1899) {
    // Weekdays run from 1 for Sunday to 7 for Saturday. Day -1 must give 6, a Friday, so the
    // remainder has to work for negative days too. Day 61 for 1 March 1900 shows that 1900 has no
    // 29 February: 2 + 31 + 28.
    const struct {
        int year, month, day;
        double date;
        int dayOfWeek;
    } cases[] = {
        {1899, 12, 30, 0, 7},    {1899, 12, 31, 1, 1},    {1900, 1, 1, 2, 2},         {1900, 3, 1, 61, 5},
        {2000, 2, 29, 36585, 3}, {2024, 2, 29, 45351, 5}, {9999, 12, 31, 2958465, 6}, {1899, 12, 29, -1, 6},
    };
    for (const auto& [year, month, day, date, dayOfWeek] : cases) {
        EXPECT_EQ(EncodeDate(year, month, day), date);
        EXPECT_EQ(DayOfWeek(date), dayOfWeek) << date;
    }
    EXPECT_EQ(EncodeDate(1, 1, 1), EmptyDate);
    // One day after EmptyDate, which is therefore -693593.
    EXPECT_EQ(EncodeDate(1, 1, 2), -693592);
    const int from = int(EncodeDate(1800, 1, 1));  // the calendar repeats itself after 400 years
    // 146097 is 400 * 365 + 97 leap days. ASSERT_EQ ends the test at the first wrong day instead
    // of reporting thousands.
    for (int date = from; date <= from + 146097; ++date) {
        const auto [year, month, day] = DecodeDate(date);
        ASSERT_EQ(EncodeDate(year, month, day), date);
    }
    // The nearest days outside the years 1 to 9999, huge numbers and NaN all decode to year 0 and
    // raise nothing.
    for (const double outside : {EmptyDate - 1, 2958466.0, 1e300, -1e300, double(NAN)})
        EXPECT_EQ(DecodeDate(outside).year, 0);
}

TEST(DateTime, ImpossibleDatesAreErrors) {
    // 1900 is divisible by 100 but not by 400, so it is no leap year, while 2000 in the test above
    // is one.
    const DateParts cases[] = {{2023, 2, 31}, {2023, 2, 29}, {1900, 2, 29}, {2023, 13, 1}, {2023, 0, 1},
                               {2023, 4, 31}, {0, 1, 1},     {10000, 1, 1}, {2023, 1, 0}};
    for (const auto& [year, month, day] : cases) {
        EXPECT_FALSE(IsValidDate(year, month, day));
        EXPECT_THROW(EncodeDate(year, month, day), EConvertError);
    }
    EXPECT_THROW(EncodeTime(24, 0, 0), EConvertError);
}

TEST(DateTime, TheFractionIsTheTimeOfDay) {
    for (const double day : {45351.0, 0.0, -1.0, -2.0, EmptyDate}) {
        const double time = EncodeTime(13, 45, 59, 7);
        // Before day 0 the fraction still counts forward in time but is written away from zero:
        // -1.25 is 06:00 on day -1. That is why the time is subtracted here.
        const double moment = day < 0 ? day - time : day + time;
        const auto [hour, minute, second, millisecond] = DecodeTime(moment);
        EXPECT_EQ(std::tuple(hour, minute, second, millisecond), std::tuple(13, 45, 59, 7)) << day;
        EXPECT_EQ(EncodeDate(DecodeDate(moment).year, DecodeDate(moment).month, DecodeDate(moment).day), day);
    }
    // Less than half a millisecond before midnight is the next day.
    EXPECT_EQ(FormatDateTime(u"dd.mm.yyyy hh:nn:ss"_s, 45351.9999999999), u"01.03.2024 00:00:00");
}

TEST(DateTime, AddMonthsStopsAtTheLastDayOfTheMonth) {
    const struct {
        DateParts from;
        int months;
        DateParts to;
    } cases[] = {
        {{2024, 1, 31}, 1, {2024, 2, 29}},  {{2023, 1, 31}, 1, {2023, 2, 28}},   {{2024, 2, 29}, 12, {2025, 2, 28}},
        {{2023, 12, 15}, 1, {2024, 1, 15}}, {{2023, 1, 15}, -1, {2022, 12, 15}}, {{2023, 3, 31}, -13, {2022, 2, 28}},
    };
    // The day is cut to the length of the target month: 31 March 2023 less 13 months is 28
    // February 2022.
    for (const auto& [from, months, to] : cases)
        EXPECT_EQ(AddMonths(EncodeDate(from.year, from.month, from.day), months),
                  EncodeDate(to.year, to.month, to.day));
    // The time of day is kept, and 29 February goes to 29 March, not to the end of March.
    EXPECT_EQ(AddMonths(45351.25, 1), 45380.25);
    // The result would lie before the year 1.
    EXPECT_THROW(AddMonths(EmptyDate, -1), EConvertError);
}

TEST(DateTime, FormatsDatesByPattern) {
    // Month 3 and minute 8 differ, so the cases show which one "mm" means: minutes after an hour,
    // otherwise the month. "YYYYMMDD_HHMMSS" has both, giving 03 and then 08.
    const TDateTime moment = EncodeDate(2024, 3, 5) + EncodeTime(7, 8, 9, 45);
    const struct {
        const char* pattern;
        const char* text;
    } cases[] = {
        {"dd/mm/yyyy", "05.03.2024"},
        {"d.m.yy", "5.3.24"},
        {"DD.MM.YYYY HH:NN:SS", "05.03.2024 07:08:09"},
        {"hh:mm", "07:08"},
        {"hhmm", "0708"},
        {"YYYYMMDD_HHMMSS", "20240305_070809"},
        {"mmddhhnnzzz", "03050708045"},
        {"yyyy-mm-dd'T'hh:mm:ss.zzz", "2024-03-05T07:08:09.045"},
        {"d mmmm yyyy dddd", "5 Mart 2024 Salı"},
        {"d mmm ddd", "5 Mar Sal"},
        {"h:n 'saat' \"dd\"", "7:8 saat dd"},
    };
    for (const auto& [pattern, text] : cases)
        EXPECT_EQ(FormatDateTime(QString::fromUtf8(pattern), moment), QString::fromUtf8(text)) << pattern;
    EXPECT_EQ(FormatDateTime(u"ddd"_s, 1), u"Paz");
    EXPECT_EQ(FormatDateTime(u"ddd"_s, 2), u"Pzt");
}

TEST(DateTime, ParsesTypedDates) {
    // "5.3" takes its year from the clock, and so do two-digit years: with a window of 50 years,
    // 2024 puts them between 1974 and 2073, so 73 is 2073 and 74 is 1974.
    const FrozenClock clock(EncodeDate(2024, 6, 15));
    const struct {
        const char* text;
        DateParts date;  // year 0: no date
    } cases[] = {
        {"05.03.2024", {2024, 3, 5}},
        {" 5.3.2024 ", {2024, 3, 5}},
        {"5.3", {2024, 3, 5}},
        {"1.1.0001", {1, 1, 1}},
        {"29.02.2024", {2024, 2, 29}},
        {"5.3.73", {2073, 3, 5}},
        {"5.3.74", {1974, 3, 5}},
        {"5.3.99", {1999, 3, 5}},
        {"5.3.00", {2000, 3, 5}},
        {"31.02.2024", {}},
        {"29.02.2023", {}},
        {"5/3/2024", {}},
        {"5..2024", {}},
        {"  .  .    ", {}},
        {"", {}},
        {"5.3.2024x", {}},
        {"5.3.2024.1", {}},
        {"20240305", {}},
        {"5.-3.2024", {}},
        {"5.3.2024 25:00", {}},
    };
    for (const auto& [text, date] : cases) {
        const auto expected = date.year ? std::optional(EncodeDate(date.year, date.month, date.day)) : std::nullopt;
        EXPECT_EQ(ParseDate(QString::fromUtf8(text)), expected) << text;
    }
    EXPECT_EQ(ParseDate(u"05.03.2024 07:08:09"), EncodeDate(2024, 3, 5) + EncodeTime(7, 8, 9));
    // Noon on a negative day is half a day less, not more.
    EXPECT_EQ(ParseDate(u"1.1.0001 12:00"), EmptyDate - 0.5);
    EXPECT_EQ(ParseTime(u"18:30"), 18.5 / 24);
    EXPECT_EQ(ParseTime(u"18"), std::nullopt);

    // The order of day and month comes from shortDateFormat, so 03/05/2024 is 5 March here.
    FormatSettings american;
    american.shortDateFormat = u"mm/dd/yyyy"_s;
    american.dateSeparator = u'/';
    EXPECT_EQ(ParseDate(u"03/05/2024", american), EncodeDate(2024, 3, 5));
    EXPECT_EQ(DateToText(EncodeDate(2024, 3, 5), american), u"03/05/2024");
    EXPECT_EQ(ParseDate(u"2024-03-05", FormatSettings::Invariant()), EncodeDate(2024, 3, 5));

    // A try block instead of EXPECT_THROW, because the message is checked too. FAIL reports the
    // case where nothing is raised.
    try {
        TextToDate(u"31.02.2024");
        FAIL();
    } catch (const EConvertError& error) {
        EXPECT_EQ(error.Message(), u"'31.02.2024' geçerli bir tarih değil");
    }
}

TEST(DateTime, WritesAndReadsIsoDates) {
    // Midnight is written as a date alone, and milliseconds appear only when they aren't zero.
    const struct {
        double date;
        const char* text;
    } cases[] = {
        {EmptyDate, "0001-01-01"},         {45351, "2024-02-29"},
        {45351.75, "2024-02-29 18:00:00"}, {45351 + EncodeTime(7, 8, 9, 45), "2024-02-29 07:08:09.045"},
        {-1.25, "1899-12-29 06:00:00"},
    };
    for (const auto& [date, text] : cases) {
        EXPECT_EQ(DateToIso(date), QLatin1StringView(text));
        EXPECT_EQ(IsoToDate(QLatin1StringView(text).toString()), date) << text;
    }
    // Reading also accepts a "T" before the time and a fraction of one digit, here half a second.
    EXPECT_EQ(IsoToDate(u"2024-02-29T18:00:00.5"), 45351.75 + 0.5 / 86400);
    for (const char* text : {"", "2024-02-30", "29.02.2024", "2024-02-29x", "2024-02-29 25:00:00", "24-02-29"})
        EXPECT_EQ(IsoToDate(QString::fromLatin1(text)), std::nullopt) << text;
}

TEST(Clock, StandsStillWhileFrozen) {
    const TDateTime before = Now();
    {
        const FrozenClock clock(45351.75);
        EXPECT_EQ(Now(), 45351.75);
        EXPECT_EQ(Today(), 45351);
        // The innermost frozen clock counts. Both end with the block, `inner` first.
        const FrozenClock inner(2);
        EXPECT_EQ(Now(), 2);
    }
    // Fails if the clock stayed at one of the frozen times, which lie before the real one.
    EXPECT_GE(Now(), before);
}
