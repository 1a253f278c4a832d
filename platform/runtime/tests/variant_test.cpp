/*
 * Checks how a variant converts between numbers, Booleans, dates, texts and objects, and what it
 * says when it can't. One table reads each value in four ways, and another collects conversions
 * that must throw with the names of both types. Equality is stricter than conversion, because it
 * compares the type as well.
 */
#include "platform/runtime/variant.h"

#include <gtest/gtest.h>

#include "platform/runtime/exceptions.h"

// No pointer may be converted to a Boolean value by mistake.
static_assert(!std::is_constructible_v<Variant, const char16_t*>);
static_assert(!std::is_constructible_v<Variant, void*>);

TEST(Variant, ConvertsBetweenTypes) {
    const struct {
        Variant value;
        qint64 whole;
        double number;
        bool flag;
        const char* text;
    } cases[] = {
        {Variant(), 0, 0, false, ""},
        {5, 5, 5, true, "5"},
        {qint64(1) << 40, qint64(1) << 40, double(qint64(1) << 40), true, "1099511627776"},
        {2.5, 2, 2.5, true, "2,5"},
        {Variant::Currency(3.5), 4, 3.5, true, "3,5"},
        {true, -1, -1, true, "True"},
        {false, 0, 0, false, "False"},
        {" 12,5 ", 12, 12.5, true, " 12,5 "},
        {"7", 7, 7, true, "7"},
        {Variant::Date(45351), 45351, 45351, true, "29.02.2024"},
        {Variant::Date(45351.75), 45352, 45351.75, true, "29.02.2024 18:00:00"},
        {Variant::Date(0.75), 1, 0.75, true, "18:00:00"},
        {Variant::Byte(200), 200, 200, true, "200"},
    };
    // Whole numbers use half-even rounding, so 2.5 gives 2 and 3.5 gives 4. True is -1 as a
    // number. Dates count days from 30.12.1899 with the time as a fraction: .75 is 18:00:00. A
    // date without a fraction is written without a time, and a fraction without days is written as
    // a time alone.
    for (const auto& [value, whole, number, flag, text] : cases) {
        EXPECT_EQ(value.ToInt(), whole) << text;
        EXPECT_EQ(value.ToDouble(), number) << text;
        EXPECT_EQ(value.ToBool(), flag) << text;
        EXPECT_EQ(value.ToText(), QString::fromUtf8(text));
    }
    EXPECT_TRUE(Variant("true").ToBool());
    // Widened to double this float is about 0.10000000149, so its text must be made with the
    // precision of a float.
    EXPECT_EQ(Variant::Single(0.1f).ToText(), u"0,1");
}

TEST(Variant, DatesAreReadFromText) {
    EXPECT_EQ(Variant("29.02.2024").ToDate(), 45351);
    EXPECT_EQ(Variant("2024-02-29 18:00:00").ToDate(), 45351.75);
    EXPECT_EQ(Variant("18:00:00").ToDate(), 0.75);
    // A plain number in a text is taken as the day count itself.
    EXPECT_EQ(Variant("45351").ToDate(), 45351);
}

TEST(Variant, ErrorsNameBothTypes) {
    const struct {
        std::function<void()> convert;
        const char* message;
    } cases[] = {
        {[] { Variant::Null().ToInt(); },
         "Beklenmeyen bir değer yüzünden işlem yapılamadı. Sistem yöneticinize başvurunuz (Null değeri Integer "
         "olamaz)."},
        {[] { Variant::Null().ToDouble(); },
         "Beklenmeyen bir değer yüzünden işlem yapılamadı. Sistem yöneticinize başvurunuz (Null değeri Double "
         "olamaz)."},
        {[] { Variant("31.02.2024").ToDate(); },
         "Beklenmeyen bir değer yüzünden işlem yapılamadı. Sistem yöneticinize başvurunuz (String değeri Date "
         "olamaz)."},
        {[] { Variant("evet").ToBool(); },
         "Beklenmeyen bir değer yüzünden işlem yapılamadı. Sistem yöneticinize başvurunuz (String değeri Boolean "
         "olamaz)."},
        {[] { Variant(std::make_shared<VariantArray>()).ToText(); },
         "Beklenmeyen bir değer yüzünden işlem yapılamadı. Sistem yöneticinize başvurunuz (Array değeri String "
         "olamaz)."},
        {[] { Variant(5).ToObject(); },
         "Beklenmeyen bir değer yüzünden işlem yapılamadı. Sistem yöneticinize başvurunuz (Integer değeri Object "
         "olamaz)."},
    };
    // The table holds functions rather than results, so that each conversion throws inside the try
    // block below.
    for (const auto& [convert, message] : cases) {
        try {
            convert();
            ADD_FAILURE() << message;
        } catch (const EVariantError& error) {
            EXPECT_EQ(error.Message(), QString::fromUtf8(message));
        }
    }
    // Null has an empty text, although asking it for a number is an error.
    EXPECT_EQ(Variant::Null().ToText(), u"");
}

TEST(Variant, EqualMeansSameTypeAndValue) {
    EXPECT_EQ(Variant(5), Variant(5));
    EXPECT_FALSE(Variant(5) == Variant(5.0));
    // An empty variant and Null are different states, even though both have an empty text.
    EXPECT_FALSE(Variant() == Variant::Null());
    // Narrow and UTF-16 literals end up as the same text type.
    EXPECT_EQ(Variant("a"), Variant(u"a"_s));
}
