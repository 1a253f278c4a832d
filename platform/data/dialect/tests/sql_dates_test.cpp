/*
 * Checks how SQL date texts are read in both day and month orders, and how date differences and
 * parts are counted. The tables hold texts, which the two helpers turn into dates and back, so a
 * failure shows readable values.
 */
#include <gtest/gtest.h>

#include "platform/data/dialect/sql_dates.h"

namespace {

// Returns - for a text that can't be read, so refused texts fit into the same table as the others.
QString Read(const QString& text, SqlDateOrder order) {
    const auto date = ReadSqlDate(text, order);
    return date ? DateToIso(*date) : u"-"_s;
}

// The text must be a valid date, because the result is used without a check.
TDateTime Date(const QString& iso) { return *IsoToDate(iso); }

}  // namespace

TEST(SqlDates, ReadsDatesInBothOrders) {
    // Each row holds the text, then the result for month first and for day first. A text that
    // starts with the year reads the same in both. 31.05.2024 fails with month first, as there is
    // no month 31 and the order isn't swapped to make it fit.
    const std::tuple<QString, QString, QString> cases[] = {
        {u"2024-05-06"_s, u"2024-05-06"_s, u"2024-05-06"_s},
        {u"2024/5/6"_s, u"2024-05-06"_s, u"2024-05-06"_s},
        {u"20240506"_s, u"2024-05-06"_s, u"2024-05-06"_s},
        {u"05.06.2024"_s, u"2024-05-06"_s, u"2024-06-05"_s},
        {u"5/6/2024 13:45"_s, u"2024-05-06 13:45:00"_s, u"2024-06-05 13:45:00"_s},
        {u"31.05.2024"_s, u"-"_s, u"2024-05-31"_s},
        {u"2024-05-06T13:45:10.5"_s, u"2024-05-06 13:45:10.500"_s, u"2024-05-06 13:45:10.500"_s},
        {u"20240506 00:00:00"_s, u"2024-05-06"_s, u"2024-05-06"_s},
        {u"2023-02-29"_s, u"-"_s, u"-"_s},
        {u"2024-05-06 24:00"_s, u"-"_s, u"-"_s},
        {u"06.05.24"_s, u"-"_s, u"-"_s},
        {u"Mayıs 2024"_s, u"-"_s, u"-"_s},
        {u""_s, u"-"_s, u"-"_s},
        {u"99999999999999999999"_s, u"-"_s, u"-"_s},
    };
    for (const auto& [text, monthFirst, dayFirst] : cases) {
        EXPECT_EQ(Read(text, SqlDateOrder::MonthFirst), monthFirst) << qPrintable(text);
        EXPECT_EQ(Read(text, SqlDateOrder::DayFirst), dayFirst) << qPrintable(text);
    }
}

TEST(SqlDates, DifferenceCountsDateBoundaries) {
    // Boundaries count, not elapsed time: from 23:59:59 to 00:01:00 only 61 seconds pass, but two
    // minutes begin. A later start gives a negative number.
    const std::tuple<QString, QString, QString, int> cases[] = {
        {u"YEAR"_s, u"2023-12-31"_s, u"2024-01-01"_s, 1},
        {u"MONTH"_s, u"2023-01-31"_s, u"2023-02-01"_s, 1},
        {u"MONTH"_s, u"2023-02-01"_s, u"2023-02-28"_s, 0},
        {u"QUARTER"_s, u"2023-03-31"_s, u"2023-04-01"_s, 1},
        {u"WEEK"_s, u"2024-05-04"_s, u"2024-05-05"_s, 1},  // from Saturday to Sunday, where a new week begins
        {u"WEEK"_s, u"2024-05-05"_s, u"2024-05-11"_s, 0},
        {u"DAY"_s, u"2024-05-04 23:59:00"_s, u"2024-05-05 00:01:00"_s, 1},
        {u"HOUR"_s, u"2024-05-04 23:59:00"_s, u"2024-05-05 00:01:00"_s, 1},
        {u"MINUTE"_s, u"2024-05-04 23:59:59"_s, u"2024-05-05 00:01:00"_s, 2},
        {u"DAY"_s, u"2024-05-05"_s, u"2024-05-01"_s, -4},
    };
    for (const auto& [part, from, to, difference] : cases)
        EXPECT_EQ(SqlDateDifference(part, Date(from), Date(to)), difference) << qPrintable(part + from + to);
    // This is a Sunday, so weekdays are counted from Sunday as 1.
    EXPECT_EQ(PartOfSqlDate(u"WEEKDAY", Date(u"2024-05-05"_s)), 1);
    // 2024 began on a Monday, so its first week ends on Saturday the 6th, and Sunday the 7th opens
    // week 2.
    EXPECT_EQ(PartOfSqlDate(u"WEEK", Date(u"2024-01-07"_s)), 2);
    EXPECT_EQ(PartOfSqlDate(u"DAYOFYEAR", Date(u"2024-12-31"_s)), 366);
}
