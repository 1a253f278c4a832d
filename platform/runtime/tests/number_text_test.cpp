/*
 * Pins down how numbers become text and how typed text becomes numbers. Most tests walk a table of
 * inputs and expected results, written with a decimal comma and grouping dots unless invariant
 * settings are passed. Writing rounds on 15 significant digits by default, so binary noise stays
 * out of the text. Parsing returns an empty optional for text it refuses, while the strict forms
 * throw.
 */
#include "platform/runtime/number_text.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/runtime/exceptions.h"

TEST(NumberText, WritesShortestText) {
    const struct {
        double value;
        const char* text;
    } cases[] = {
        {0, "0"},
        {-0.0, "0"},
        {5, "5"},
        {1234.5, "1234,5"},
        {-0.1, "-0,1"},
        {0.1 + 0.2, "0,3"},
        {1000000, "1000000"},
        {0.0001, "0,0001"},
        {0.00001, "1E-5"},
        {0.0000123, "1,23E-5"},
        {123456789012345, "123456789012345"},
        {1e15, "1E15"},
        {-1.5e300, "-1,5E300"},
        {INFINITY, "INF"},
    };
    // Plain notation covers 0.0001 up to 15 whole digits, and beyond that an exponent is written.
    // The sum 0.1 + 0.2 is 0.30000000000000004 in 17 digits but 0,3 in 15, and negative zero loses
    // its sign.
    for (const auto& [value, text] : cases) EXPECT_EQ(FloatToText(value), QLatin1StringView(text)) << value;
    // The last argument counts significant digits, not decimals: four of them turn 1234.5678 into
    // 1235. 123456 has more whole digits than that, so it becomes 1.235E5.
    EXPECT_EQ(FloatToText(1234.5678, FormatSettings::Invariant(), 4), u"1235");
    EXPECT_EQ(FloatToText(0.12345, FormatSettings::Invariant(), 4), u"0.1235");
    EXPECT_EQ(FloatToText(123456, FormatSettings::Invariant(), 4), u"1.235E5");
    EXPECT_EQ(FloatToText(0.1, FormatSettings::Invariant(), 17), u"0.10000000000000001");
}

TEST(NumberText, WritesFixedDecimals) {
    const struct {
        double value;
        int decimals;
        bool grouping;
        const char* text;
    } cases[] = {
        {1234.5, 2, true, "1.234,50"},
        {1234.5, 2, false, "1234,50"},
        {1234567, 0, true, "1.234.567"},
        {123, 0, true, "123"},
        {-123456.789, 1, true, "-123.456,8"},
        {1.005, 2, false, "1,01"},
        {0.05, 1, false, "0,1"},
        {-0.004, 2, false, "0,00"},
        {0.3, 17, false, "0,30000000000000000"},
        {999.995, 2, true, "1.000,00"},
        {123456789012345678.0, 0, true, "123.456.789.012.346.000"},
        {1e18, 2, true, "1E18"},
    };
    // Rounding works on the decimal text: 1.005 is stored slightly below that value and still
    // gives 1,01. Digits past the fifteenth are filled with zeros, and from 1E18 on the fixed form
    // gives way to an exponent.
    for (const auto& [value, decimals, grouping, text] : cases)
        EXPECT_EQ(FloatToFixedText(value, decimals, grouping), QLatin1StringView(text)) << value;
}

TEST(NumberText, FormatsNumbersByMask) {
    const struct {
        const char* mask;
        double value;
        const char* text;
    } cases[] = {
        {",0.00;-,0.00", 1234.5, "1.234,50"},
        {",0.00;-,0.00", -1234567.5, "-1.234.567,50"},
        {",0.00;-,0.00", -0.001, "0,00"},
        {"#,##0.00", 0, "0,00"},
        {"#,##0.00", -12.345, "-12,35"},
        {"#,##0.###", 1234.5, "1.234,5"},
        {"#,##0.###", 5, "5"},
        {"#,##0.", 1234.5, "1.235"},
        {"#,##0", 999999.5, "1.000.000"},
        {"#,###,0.00;-#,###,0.00", 12, "12,00"},
        {"#0", 7, "7"},
        {"#.##", 0.5, ",5"},
        {"###0.00", 12345.678, "12345,68"},
        {"000.00", 1234.5, "1234,50"},
        {"000", 7, "007"},
        {"000-00", 12345, "123-45"},
        {"0.00 TL", 5, "5,00 TL"},
        {"\"0.0\" 0.0", 5, "0.0 5,0"},
        {"0.0;(0.0);'yok'", -5, "(5,0)"},
        {"0.0;(0.0);'yok'", 0, "yok"},
        {"0.0;(0.0);'yok'", -0.04, "yok"},
        {"0.0;;'yok'", -5, "-5,0"},
        {"", 1234.5, "1234,5"},
        {"0.00", 1e18, "1E18"},
    };
    // Sections stand for positive, negative and zero. The section follows the rounded value, so
    // -0.04 under one decimal takes the zero text. An empty negative section falls back to the
    // first one with a minus sign. Literals may stand between digits, as 12345 under 000-00 gives
    // 123-45.
    for (const auto& [mask, value, text] : cases)
        EXPECT_EQ(FormatFloat(QString::fromLatin1(mask), value), QLatin1StringView(text)) << mask << " of " << value;
    // Invariant settings write no grouping sign even where the mask asks for one.
    EXPECT_EQ(FormatFloat(u"#,##0.0"_s, 1234, FormatSettings::Invariant()), u"1234.0");
}

TEST(NumberText, ParsesTypedNumbers) {
    const struct {
        const char* text;
        std::optional<double> value;
    } cases[] = {
        {"1234,5", 1234.5}, {" -0,1 ", -0.1},     {"+5", 5},       {",5", 0.5},
        {"5,", 5},          {"1E-5", 1e-5},       {"1,5e3", 1500}, {"1.234,5", std::nullopt},
        {"", std::nullopt}, {"  ", std::nullopt}, {",", {}},       {"+-5", {}},
        {"--5", {}},        {"1,2,3", {}},        {"1E", {}},      {"beş", {}},
        {"1 2", {}},        {"1E999", {}},        {"INF", {}},     {"0x10", {}},
    };
    // Blanks around a number are ignored, but grouping dots are refused, so 1.234,5 can't be
    // misread. A value too large for a double, such as 1E999, is refused instead of becoming
    // infinity.
    for (const auto& [text, value] : cases) EXPECT_EQ(ParseFloat(QString::fromUtf8(text)), value) << text;
    EXPECT_EQ(ParseFloat(u"1234.5", FormatSettings::Invariant()), 1234.5);

    const struct {
        const char* text;
        std::optional<qint64> value;
    } wholes[] = {
        {"42", 42}, {" -7 ", -7}, {"+7", 7},   {"007", 7},    {"$1F", 31}, {"9223372036854775807", 9223372036854775807},
        {"", {}},   {"$", {}},    {"1,0", {}}, {"1.000", {}}, {"1 0", {}}, {"9223372036854775808", {}},
        {"٣", {}},
    };
    // A leading $ marks hexadecimal, so $1F is 31. The largest qint64 is accepted and the number
    // one above it refused, as are digits outside ASCII.
    for (const auto& [text, value] : wholes) EXPECT_EQ(ParseInt(QString::fromUtf8(text)), value) << text;
}

TEST(NumberText, ErrorsQuoteTheText) {
    try {
        TextToFloatStrict(u"on lira");
        // Reached only when nothing was thrown, which would otherwise let the test pass unnoticed.
        FAIL();
    } catch (const EConvertError& error) {
        EXPECT_EQ(error.Message(), u"'on lira' geçerli bir sayı değil");
    }
    try {
        TextToIntStrict(u"1,5");
        FAIL();
    } catch (const EConvertError& error) {
        EXPECT_EQ(error.Message(), u"'1,5' geçerli bir tam sayı değil");
    }
}
