/*
 * Checks that the grid's texts follow the session's language. LocalizeGridTexts has to be called
 * again after the language changes, as it is here.
 */
#include "framework/grids/grid_texts.h"

#include <gtest/gtest.h>

#include "platform/grids/cx_texts.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

TEST(GridTexts, AreShownInLanguageOfSession) {
    CompanySession<> company;
    // Starting with the other language shows that the Turkish texts below come from the second
    // call.
    company->SetZelvar_Dil(1);
    LocalizeGridTexts();
    EXPECT_EQ(CxText(u"Apply Filter"_s), u"Apply Filter");
    company->SetZelvar_Dil(0);
    LocalizeGridTexts();
    EXPECT_EQ(CxText(u"Apply Filter"_s), u"Filtreyi Uygula");
    EXPECT_EQ(CxText(u"<No data to display>"_s), u"<Gösterilecek kayıt yok>");
    EXPECT_EQ(CxText(u"Drag a column header here to group by that column"_s),
              u"Gruplamak istediğiniz kolon başlığını buraya sürükleyiniz");
    EXPECT_EQ(CxText(u"Columns"_s), u"Kolonlar");
    EXPECT_EQ(CxText(u"is last year"_s), u"geçen yıl");
    EXPECT_EQ(CxText(u"Apply"_s), u"Apply") << "nothing else changes";
}
