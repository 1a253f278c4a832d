#include "platform/runtime/text.h"

#include <gtest/gtest.h>

#include <QStringList>
#include <algorithm>

TEST(Text, NamesIgnoreAsciiCaseOnly) {
    EXPECT_EQ(UpperAscii(u"Machine çağı"_s), u"MACHINE çAğı");
    EXPECT_EQ(LowerAscii(u"ISYERI İ"_s), u"isyeri İ");
    EXPECT_TRUE(SameName(u"ISYERI", u"isyeri"));
    EXPECT_FALSE(SameName(u"ISYERI", u"ısyeri"));
    EXPECT_FALSE(SameName(u"İ", u"i"));
    EXPECT_FALSE(SameName(u"SICIL", u"SICILNO"));
}

TEST(Text, ChangesCaseByTurkishRules) {
    EXPECT_EQ(UpperTurkish(u"ığdır iğde çöşü"), u"IĞDIR İĞDE ÇÖŞÜ");
    EXPECT_EQ(LowerTurkish(u"IĞDIR İĞDE ÇÖŞÜ"), u"ığdır iğde çöşü");
    EXPECT_EQ(UpperTurkish(u"hepsi"), u"HEPSİ");
    EXPECT_EQ(UpperTurkish(u"kâğıt"), u"KÂĞIT");
}

TEST(Text, SortsByTurkishAlphabet) {
    const QStringList sorted = {u""_s,     u"-"_s,     u"1001"_s, u"9"_s,    u"Ahmet"_s, u"Âkif"_s,
                                u"Cem"_s,  u"Çağla"_s, u"Gül"_s,  u"Ğ"_s,    u"Hasan"_s, u"Işık"_s,
                                u"İpek"_s, u"Jale"_s,  u"Oya"_s,  u"Ömer"_s, u"Selma"_s, u"Şule"_s,
                                u"Umut"_s, u"Ünal"_s,  u"Veli"_s, u"Zeki"_s, u"Zeki "_s};
    QStringList shuffled = sorted;
    // Reversing puts every neighbouring pair in the wrong order, so the sort has to compare them
    // all properly.
    std::reverse(shuffled.begin(), shuffled.end());
    std::sort(shuffled.begin(), shuffled.end(),
              [](const QString& a, const QString& b) { return CompareTurkish(a, b) < 0; });
    EXPECT_EQ(shuffled, sorted);

    EXPECT_EQ(CompareTurkishIgnoringCase(u"IŞIK", u"ışık"), 0);
    // Texts that differ only in case still get a fixed order, with the small letter first.
    EXPECT_LT(CompareTurkish(u"ışık", u"IŞIK"), 0);
    EXPECT_EQ(CompareTurkish(u"ışık", u"ışık"), 0);
}

TEST(Text, DatabaseComparisonIsTurkishWithoutCaseOrTrailingBlanks) {
    EXPECT_EQ(CompareAsDatabase(u"ALİ ", u"ali"), 0);
    EXPECT_NE(CompareAsDatabase(u"ALI", u"ali"), 0);
    // Blanks count at the start of a text and are ignored only at its end.
    EXPECT_NE(CompareAsDatabase(u" ali", u"ali"), 0);
    EXPECT_LT(CompareAsDatabase(u"1001", u"A"), 0);
}

TEST(Text, DatabaseKeysAreEqualExactlyWhenTheTextsAre) {
    QStringList texts = {u""_s,    u" "_s,     u"ALİ"_s,   u"ali  "_s, u"ALI"_s,
                         u"alı"_s, u"Şirin"_s, u"ŞİRİN"_s, u"Ж"_s,     u"ж"_s};
    // The range runs past 0x180, where the weight table ends, so characters on both sides of that
    // limit are paired.
    for (char16_t c = 0; c < 0x200; ++c) texts.append(QString(QChar(c)));
    for (const QString& a : texts)
        for (const QString& b : texts)
            ASSERT_EQ(CompareAsDatabase(a, b) == 0, DatabaseKey(a) == DatabaseKey(b)) << qPrintable(a) << qPrintable(b);
    // Changing the case must not change what the database regards as equal.
    for (const QString& text : texts)
        ASSERT_EQ(CompareAsDatabase(UpperTurkish(text), LowerTurkish(text)), 0) << qPrintable(text);
}

TEST(Text, DatabaseComparisonAgreesForUtf8AndUtf16) {
    // The emoji takes two UTF-16 units, and those sort below U+E000 although its code point is
    // higher. Comparing raw UTF-8 bytes would give the opposite order.
    QStringList texts = {u"ŞİRİN "_s, u"sirin"_s, u"a€"_s, u"a😀"_s, u"a\uE000"_s, u"aB"_s, u"a b"_s};
    for (char16_t c = 1; c < 0x200; ++c) texts.append(QString(QChar(c)));
    // Callers may rely on the sign of a comparison, not on its size.
    const auto sign = [](int order) { return (order > 0) - (order < 0); };
    for (const QString& a : texts)
        for (const QString& b : texts)
            ASSERT_EQ(sign(CompareAsDatabase(a.toUtf8(), b.toUtf8())), sign(CompareAsDatabase(a, b)))
                << qPrintable(a) << qPrintable(b);
}
