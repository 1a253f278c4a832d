#include "framework/foundation/amounts.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "framework/foundation/basis_class.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/rounding.h"
#include "tests/support/printers.h"

TEST(Amounts, DecimalHalvesAreRoundedAwayFromZero) {
    const struct {
        double value;
        int decimals;
        double rounded;
    } cases[] = {
        {2.345, 2, 2.35},
        {2.344999, 2, 2.34},
        {0.5, 0, 1},
        {0.125, 2, 0.13},
        {1.005, 2, 1.01},
        {2.675, 2, 2.68},
        {1.0049999999, 2, 1.01},  // is 1.005 when rounded to 8 decimals
        {10008.0 / 30, 2, 333.6},
        {1.23456789012, 10, 1.23456789},
        {250000.125, 2, 250000.13},
        {1e-9, 2, 0},
        {123456789012.345, 2, 123456789012.35},
    };
    for (const auto& [value, decimals, rounded] : cases) {
        EXPECT_EQ(RoundDecimal(value, decimals), rounded) << value << " to " << decimals;
        EXPECT_EQ(RoundDecimal(-value, decimals), -rounded) << -value << " to " << decimals;
    }
    EXPECT_FALSE(std::signbit(RoundDecimal(-0.001, 2)));
    EXPECT_THROW(RoundDecimal(1e18, 2), EConvertError);
    EXPECT_THROW(RoundDecimal(NAN, 2), EConvertError);
}

TEST(Amounts, FastRoundingEqualsExactRounding) {
    std::mt19937_64 random(20230101);
    std::uniform_int_distribution<qint64> cents(0, 100'000'000'000);
    std::uniform_int_distribution<int> steps(-3, 3);
    for (int i = 0; i < 100000; ++i) {
        const int decimals = i % 9;
        double value = (double(cents(random)) + 0.5) / std::pow(10, decimals);
        for (int step = steps(random); step != 0; step += step < 0 ? 1 : -1)
            value = std::nextafter(value, step < 0 ? 0 : 1e99);
        value += i % 3 == 0 ? 0 : steps(random) * 2e-9;
        ASSERT_EQ(RoundDecimal(value, decimals), RoundHalfAway(RoundHalfAway(value, 8), decimals))
            << std::hexfloat << value << " to " << decimals;
    }
}

TEST(Amounts, AreWrittenWithTurkishSeparators) {
    EXPECT_EQ(FormatFloatText(1234.5, 2), u"1.234,50");
    EXPECT_EQ(FormatFloatText(1234.5, -1), u"1.234,5");
    EXPECT_EQ(FormatFloatText(3, -1), u"3");
    EXPECT_EQ(FormatFloatText(1000, 0, true), u"1.000");
    EXPECT_EQ(FormatFloatText(0.1 + 0.2, -2), u"0,30000000");
}

TEST(Amounts, SqlTextUsesDecimalSeparatorOfSession) {
    const auto session = CreateSession(npMirvalen);
    const std::pair<double, QString> cases[] = {
        {5, u"5.0"_s}, {0, u"0.0"_s}, {1234.5, u"1234.5"_s}, {-0.01, u"-0.01"_s}, {1234567.89, u"1234567.89"_s}};
    for (const auto& [value, text] : cases) EXPECT_EQ(FloatToDisplayStr(value), text);
}

TEST(Amounts, TypedThousandSeparatorsAreIgnored) {
    EXPECT_EQ(TextToFloat(u" 1.234,56 "_s), 1234.56);
    EXPECT_EQ(TextToFloat(u"on"_s), 0);
    EXPECT_EQ(TextToInt(u"1.000"_s), 1000);
    EXPECT_EQ(TextToInt(u"99.999.999.999"_s), 0);
    EXPECT_EQ(TextToInt({}), 0);
}
