#include "platform/runtime/text.h"

#include <gtest/gtest.h>

TEST(Text, DatabaseComparisonIsTurkishWithoutCaseOrTrailingBlanks) {
    EXPECT_EQ(CompareAsDatabase(u"ALİ ", u"ali"), 0);
    EXPECT_NE(CompareAsDatabase(u"ALI", u"ali"), 0);
    EXPECT_LT(CompareAsDatabase(u"IŞIK", u"İPEK"), 0);
    EXPECT_LT(CompareAsDatabase(u"Cem", u"Çağla"), 0);
    EXPECT_LT(CompareAsDatabase(u"1001", u"A"), 0);
    EXPECT_EQ(DatabaseKey(u"ŞİRİN "), DatabaseKey(u"şirin"));
}
