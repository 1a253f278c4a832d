#include <gtest/gtest.h>

#include "framework/foundation/date_routines.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/variant_routines.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/string_list.h"
#include "tests/support/printers.h"

TEST(Routines, MonthLengthAndMinutesAreCalculated) {
    const TDateTime day = EncodeDate(2024, 2, 10);
    EXPECT_EQ(DaysInMonthOf(day), 29);
    EXPECT_EQ(MinutesBetween(day + EncodeTime(9, 30, 0), day + EncodeTime(8, 0, 0)), 90);
    EXPECT_EQ(MinutesBetween(day + EncodeTime(8, 0, 0), day + EncodeTime(9, 30, 0)), -89);
}

TEST(Routines, TextsArePaddedCleanedAndSplit) {
    EXPECT_EQ(PadLeft(u"7"_s, 3, u'0'), u"007");
    EXPECT_EQ(PadLeft(u"1234"_s, 3, u'0'), u"1234");
    EXPECT_EQ(FirstCharOr({}, u'H'), u'H');
    EXPECT_EQ(FirstCharOr(u"\tE", u'H'), u'H');
    EXPECT_EQ(UpperFirstCharOr(true, u"evet", u'H'), u'E');
    EXPECT_EQ(RemoveText(u"ab"_s, u"xABxab"_s), u"xx");
    EXPECT_EQ(MakeValidFileName(u"Ocak/Şubat: \"özet\""_s, u"_"_s), u"Ocak_Şubat_ _özet_");
    EXPECT_EQ(TextCrc32(u"123456789"_s), u"3421780262");
    EXPECT_EQ(TextCrc32(u"Sicil ş"_s), TextCrc32(u"SICIL ç"_s));
    EXPECT_EQ(NewGuidText().size(), 36);
    TStringList parts;
    SplitText(u';', u"a;\"b c\";d"_s, parts);
    EXPECT_EQ(parts.ToList(), QStringList({u"a"_s, u"b c"_s, u"d"_s}));
}

TEST(Routines, CardNumberNeedsValidCheckDigit) {
    const std::pair<QString, bool> cases[] = {{u"4539578763621486"_s, true},
                                              {u"4539578763621487"_s, false},
                                              {u"453957876362148"_s, false},
                                              {u"45395787636214A6"_s, false}};
    for (const auto& [number, valid] : cases) EXPECT_EQ(CheckCardNumber(number), valid) << qPrintable(number);
}

TEST(Routines, ColorsAreConvertedToHtmlAndBack) {
    EXPECT_EQ(ColorToHtml(GetThemeAccentColor()), u"7C3532");
    EXPECT_EQ(HtmlToColor(u"7C3532"_s), 3290492);
    EXPECT_THROW(HtmlToColor(u"kırmızı"_s), EConvertError);
}

TEST(Routines, LinkDataIsJoinedAndSplit) {
    EXPECT_EQ(JoinLinkData({u"a"_s, u""_s, u"b"_s}), u"a#$$##$$#b");
    EXPECT_EQ(JoinLinkData({u""_s, u"b"_s}), u"b");
    EXPECT_EQ(SplitLinkData(u"a x#$$#b;c"_s), QStringList({u"a x"_s, u"b"_s, u"c"_s}));
}

TEST(Routines, UnreadableVariantGivesDefault) {
    EXPECT_EQ(VariantToInt(Variant::Null()), 0);
    EXPECT_EQ(VariantToInt(u"12"_s), 12);
    EXPECT_EQ(VariantToInt(std::make_shared<VariantArray>()), -1);
    const TDateTime none = EncodeDate(1900, 1, 1);
    EXPECT_EQ(VariantToDateDef(Variant::Date(EncodeDate(2001, 3, 15)), -9999), none);
    EXPECT_EQ(VariantToDateDef(u"bugün"_s, 5), 5);
    EXPECT_EQ(VariantToDateDef(u"15.03.2023"_s, 5), EncodeDate(2023, 3, 15));
}
