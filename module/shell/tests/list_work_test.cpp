// Tests the list under the fields: searching it for a record, and sending it to a spreadsheet.

#include <gmock/gmock.h>

#include "framework/controls/zel_edit.h"
#include "framework/grids/str_grid_export.h"
#include "framework/grids/zelvar_grid.h"
#include "module/entry/zuvu_ucret_frm.h"
#include "module/records/es_cocuk_form.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/opened_documents.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;

namespace {

// Find leaves the list on the row it ended on, so the searches of a test build on each other and
// their order matters.
class ListWork : public testing::Test, protected PayrollDesktop {
protected:
    // Searches the column for the text, and returns the first column of the row that the form then shows.
    static QString Find(TZelvarGrid& list, const QString& title, const QString& text) {
        // Column 0 is passed over. The title must be spelled exactly as in the header row, since a
        // match is the only thing that ends the loop.
        int column = 1;
        while (list.Cells(column, 0) != title) ++column;
        // A click on the header is what brings up the search field. The text typed next goes to
        // whatever has the focus, hence the check before typing.
        const QPoint place = list.CellRect(column, 0).center();
        ClickAt(list, place.x(), place.y());
        EXPECT_TRUE(list.ZelEdit()->Focused()) << title.toStdString();
        Type(text);
        Press("Return");
        EXPECT_EQ(list.Row(), list.MarkCurrentRow());
        return list.Cells(1, list.Row());
    }
};

}  // namespace

TEST_F(ListWork, SearchFindsValuesAsShown) {
    TZelvarGrid& wages = *Open<TZuvuUcretFrm>(206).HRIntGrid_1;
    EXPECT_EQ(Find(wages, u"Ücreti"_s, u"30000"_s), u"1007") << "the next one from there on, not any that is higher";
    EXPECT_EQ(Find(wages, u"Ücreti"_s, u"30.000,01"_s), u"1011");
    EXPECT_EQ(Find(wages, u"Giriş Tarihi"_s, u"01.01.2024"_s), u"1009");
    EXPECT_EQ(Find(wages, u"Ücret Nevi"_s, u"saatlik"_s), u"1002") << "stored as S";
    // Only 1005 gets NULL and all others get 1, so ending on 1005 proves that an empty amount is
    // found as 0.
    Change(u"UPDATE TBLSICIL SET SICNETI = CASE SICILNO WHEN '1005' THEN NULL ELSE 1 END"_s);
    EXPECT_EQ(Find(wages, u"Net Ücreti"_s, u"0"_s), u"1005");
    // The answer has to be queued before the search, because the message appears while Find is
    // still running. The failed search must leave the list on 1005.
    User.Box(mrOk);
    EXPECT_EQ(Find(wages, u"Ücreti"_s, u"yok"_s), u"1005");
    EXPECT_THAT(User.Shown, ElementsAre(u"Kayıt bulunamadı!"_s));

    TZelvarGrid& relatives = *Open<TEsCocukForm>(23).Liste;
    EXPECT_EQ(Find(relatives, u"Adı Soyadı"_s, u"mehmet"_s), u"1002");
}

TEST_F(ListWork, SpreadsheetGetsRealDatesAndNumbers) {
    const OpenedDocuments opened;
    SendStringGrid(*Open<TZuvuUcretFrm>(206).HRIntGrid_1, 1);
    ASSERT_EQ(opened.targets.size(), 1);
    Workbook book;
    ReadWorkbook(opened.targets[0], book);
    const Worksheet& sheet = book.Sheet(0);
    // Row 1 is the first one below the titles. Sheet columns count from 0, so the code that Find
    // reads from grid column 1 is in column 0 here.
    const auto value = [&](int column) { return sheet.Value({1, column}); };
    EXPECT_EQ(value(0), CellValue(u"1001"_s)) << "a code keeps its zeros";
    EXPECT_EQ(value(3), CellValue(EncodeDate(2015, 9, 1)));
    EXPECT_EQ(sheet.Style({1, 3}).numberFormat, u"dd.mm.yyyy");
    EXPECT_TRUE(value(4).IsBlank());
    EXPECT_EQ(value(5), CellValue(u"Aylık"_s));
    // The cell holds the plain number 42000, and only the format adds separators and decimals.
    EXPECT_EQ(value(6), CellValue(42000));
    EXPECT_EQ(sheet.Style({1, 6}).numberFormat, u"#,##0.00");
}
