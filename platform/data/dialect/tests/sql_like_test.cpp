/*
 * Checks how SqlPattern matches LIKE patterns: letters, wildcards, character sets and escapes,
 * each with an expected result.
 */
#include <gtest/gtest.h>

#include "platform/data/dialect/sql_like.h"

TEST(SqlPattern, ComparesLettersAsTheDatabaseDoes) {
    // İ equals i but not ı. Blanks at the end of the text are ignored, but those in the pattern
    // count. A [ that is never closed stands for itself.
    const std::tuple<QString, QString, bool> cases[] = {
        {u"ALİ"_s, u"al%"_s, true},     {u"ALİ"_s, u"%i"_s, true},
        {u"ALİ"_s, u"%ı"_s, false},     {u"ALİ  "_s, u"ali"_s, true},
        {u"ALİ"_s, u"ali "_s, false},   {u" ALİ"_s, u"ali"_s, false},
        {u"ALİ"_s, u"_l_"_s, true},     {u"ALİ"_s, u"____"_s, false},
        {u""_s, u"%"_s, true},          {u"11$00001FT9"_s, u"11$_____FT%"_s, true},
        {u"abcabd"_s, u"%ab_"_s, true}, {u"aXbXc"_s, u"a%x%c"_s, true},
        {u"aXbX"_s, u"a%x%c"_s, false}, {u"A5"_s, u"a[0-9]"_s, true},
        {u"AX"_s, u"a[^0-9]"_s, true},  {u"A5"_s, u"a[^0-9]"_s, false},
        {u"çam"_s, u"[c-d]%"_s, true},  {u"a[1"_s, u"a[1"_s, true},
        {u"50%"_s, u"50[%]"_s, true},
    };
    for (const auto& [text, pattern, matches] : cases)
        EXPECT_EQ(SqlPattern(pattern).Matches(text), matches) << qPrintable(text) << " " << qPrintable(pattern);
    // After the escape character, % is an ordinary character, so 501 fails below.
    EXPECT_TRUE(SqlPattern(u"50!%", u'!').Matches(u"50%"));
    EXPECT_FALSE(SqlPattern(u"50!%", u'!').Matches(u"501"));
}
