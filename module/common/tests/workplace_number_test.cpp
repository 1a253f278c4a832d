/*
 * Checks that a company row yields a workplace number with cut and padded parts, and that
 * credentials are accepted only as exactly four words.
 */
#include "module/common/workplace_number.h"

#include <gtest/gtest.h>

#include "framework/data/xquery.h"
#include "tests/support/company_session.h"

TEST(WorkplaceNumber, PartsAreCutToTheirWidthAndAlignedRight) {
    const CompanySession<> session;
    TXQuery company(nullptr);
    company.RecSQL(
        u"SELECT '2X' SSK_SEKTOR, '1071' SSK_MESLEK, '0101' SSK_SUBE, '12345' SSK_DOSYANO, '0340' SSK_IL, "
        "'18' SSK_ILCE, '7' SSK_NO, '1' TASERON"_s);
    const WorkplaceNumber number(company);
    // Registry doesn't pad: the five-digit file leaves 19 characters instead of 21, and '0340' has
    // become "034".
    EXPECT_EQ(number.Registry(), u"2107101011234503418"_s);
    EXPECT_EQ(number.TextForBoxes(), u"210710101  1234503418 7  1"_s);
    EXPECT_EQ(number.TextForBoxes(u'0').right(3), u"001"_s);
}

TEST(WorkplaceNumber, OnlyFourWordsAreCredentials) {
    // The quotes keep "a b" together, and neither outer nor doubled spaces count as empty words.
    const auto login = ParsePortalCredentials(u" 123  4 \"a b\" c "_s);
    ASSERT_TRUE(login);
    EXPECT_EQ(QStringList({login->userName, login->workplaceCode, login->systemPassword, login->workplacePassword}),
              QStringList({u"123"_s, u"4"_s, u"a b"_s, u"c"_s}));
    for (const QString& text : {u""_s, u"a b c"_s, u"a b c d e"_s}) EXPECT_FALSE(ParsePortalCredentials(text));
}
