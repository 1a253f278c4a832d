/*
 * Tests the grid box, a window that shows rows from a list or an SQL statement and returns the
 * picked ones. The fixture describes three columns and three rows in box_, and a test changes box_
 * before it calls Pick. Pick queues the user's actions first, because ShowGridBox comes back only
 * when the window is done, and then reads the result values. What a test sets in box_ stays for
 * its next Pick.
 */
#include <QFile>

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/tests/base_form_fixture.h"
#include "framework/forms/zel_grid_box.h"
#include "framework/foundation/messages.h"
#include "platform/controls/clipboard.h"
#include "platform/grids/cx_grid.h"
#include "tests/support/opened_documents.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class GridBox : public BaseForm {
protected:
    GridBox() {
        box_.Caption = u"Bölümler"_s;
        box_.AddGridBoxColumn({.Caption = u"Kod"_s, .FieldName = u"KOD"_s});
        box_.AddGridBoxColumn({.Caption = u"Şehir"_s, .FieldName = u"SEHIR"_s});
        box_.AddGridBoxColumn({.Caption = u"Bütçe"_s,
                               .FieldType = ftFloat,
                               .FieldName = u"BUTCE"_s,
                               .Alignment = TControl::taRightJustify,
                               .PropertiesType = ptDouble,
                               .ZDSType = zdstTutar,
                               .FooterKind = fkSum});
        // The third row has no budget. The codes are not in alphabetical order, which tells
        // loading order from sorted order, and the cities try both kinds of Turkish i.
        box_.ListSource = {{u"C_1"_s, u"İzmir"_s, u"1000,5"_s}, {u"A2"_s, u"Iğdır"_s, u"20"_s}, {u"B3"_s, u"İzmir"_s}};
        box_.ReturnField = u"KOD"_s;
    }
    QStringList Pick(const std::function<void(TfrmZelGridBox&, TcxGridTableView&)>& work) {
        user_.Form([&](TForm& form) {
            auto& window = dynamic_cast<TfrmZelGridBox&>(form);
            work(window, *window.Grd->View());
        });
        // True means that the window was shown, not that a row was picked. It also holds after
        // Esc, where ReturnValue is -1.
        EXPECT_TRUE(ShowGridBox(box_));
        return box_.ResultValues();
    }

    TZelGridBoxParams box_{nullptr};
};

TEST_F(GridBox, KeysPickOneRowOrNone) {
    EXPECT_THAT(Pick([](auto&, auto&) { Press("Down"), Press("Return"); }), ElementsAre(u"A2"_s));
    // Rows count from 0, so one step down from the first row gives 1.
    EXPECT_EQ(box_.ReturnValue, 1);
    EXPECT_THAT(Pick([](auto&, auto&) { Press("Down"), Press("Esc"); }), IsEmpty());
    EXPECT_EQ(box_.ReturnValue, -1);

    box_.ReturnRow = true;
    Pick([](TfrmZelGridBox& window, auto&) { DoubleClickAt(*window.Grd, 40, 34); });
    // The result is indexed below, so an empty one must end the test here.
    ASSERT_EQ(box_.ResultList.size(), 1u);
    EXPECT_EQ(box_.ResultList[0][1].name, u"SEHIR"_s);
    EXPECT_EQ(box_.ResultList[0][1].value, u"İzmir"_s);
}

TEST_F(GridBox, TickedRowsAreReturnedInLoadingOrderDespiteSortAndFilter) {
    box_.SelectionField = true;
    // Matches A2 without regard to case.
    box_.PreSelectedList = {u"a2"_s};
    const QStringList picked = Pick([](TfrmZelGridBox& window, TcxGridTableView& view) {
        // The column of ticks is number 0, which makes the budget number 3. Its sum is 1000,5 +
        // 20, and the missing value adds nothing.
        EXPECT_EQ(view.Column(3)->TextOfSummary(view.FooterValue(*view.Column(3))), u"1.020,50"_s);
        KeepPicture(window, "grid_box");
        view.Column(1)->SetSortOrder(TcxGridColumn::soAscending);
        // Hides A2. Both buttons then act on C_1 and B3 alone, so the tick that A2 got beforehand
        // survives and all three rows are returned.
        view.Column(2)->SetFilterText(u"izmir"_s);
        ClickOn(*window.btnTumunuKaldir);
        ClickOn(*window.btnTumunuSec);
        ClickOn(*window.btnTamam);
    });
    EXPECT_THAT(picked, ElementsAre(u"C_1"_s, u"A2"_s, u"B3"_s));
}

TEST_F(GridBox, UnselectableRowsCannotBeTicked) {
    box_.SelectionField = true;
    box_.SelectableInfoFieldName = u"SEHIR"_s;
    // Compared by Turkish rules without regard to case, so it fits Iğdır and only A2 may be
    // ticked.
    box_.SelectableInfoTrueValue = u"ığdır"_s;
    const QStringList picked = Pick([](TfrmZelGridBox& window, auto&) {
        ClickOn(*window.btnTumunuSec);
        window.Grd->SetFocus();
        Press("Space");
        Press("Return");
    });
    EXPECT_THAT(picked, ElementsAre(u"A2"_s));
}

TEST_F(GridBox, PastedLinesTickTheirRows) {
    box_.SelectionField = true;
    // The empty line is skipped, the blanks around b3 and its case are ignored, and YOK matches no
    // row.
    Clipboard().SetAsText(u"C_1\r\n\r\n b3 \r\nYOK"_s);
    const QStringList picked = Pick([](TfrmZelGridBox& window, auto&) {
        window.pPasteFromClipBorad->Click();
        ClickOn(*window.btnTamam);
    });
    EXPECT_THAT(picked, ElementsAre(u"C_1"_s, u"B3"_s));
}

TEST_F(GridBox, TickingTooManyRowsWarnsAndReturnsNone) {
    // All three rows start ticked, one more than the limit set next.
    box_.SelectionField = box_.SelectionFieldDefaultValueForAll = true;
    box_.MaxAllowedSelection = 2;
    user_.Box(mrOk);
    EXPECT_THAT(Pick([](TfrmZelGridBox& window, auto&) { ClickOn(*window.btnTamam); }), IsEmpty());
    EXPECT_EQ(box_.ReturnValue, -1);
    EXPECT_THAT(user_.Shown, ElementsAre(u"Maksimum 2 seçim sayısı aşıldı!"_s));
}

TEST_F(GridBox, FiltersNarrowAListAndAStatement) {
    // No column has the name of the second filter, and the box must still open and filter.
    box_.Filters = {{.FieldName = u"SEHIR"_s, .Caption = u"Şehir"_s}, {.FieldName = u"YOK"_s}};
    const auto filtered = [&](const QString& typed) {
        return Pick([&](TfrmZelGridBox& window, TcxGridTableView& view) {
            // With filters the grid starts empty. The first Return applies the typed text, the
            // second picks the row found.
            EXPECT_EQ(view.RecordCount(), 0);
            Type(typed);
            KeepPicture(window, "grid_box_filters");
            Press("Return");
            EXPECT_EQ(view.RecordCount(), 1);
            Press("Return");
        });
    };
    EXPECT_THAT(filtered(u" ığdır"_s), ElementsAre(u"A2"_s));
    // The doubled quote stands for the city O'na. Typing that name checks that a quote in a filter
    // does not break the statement.
    box_.SQL = u"SELECT 'X' KOD, 'O''na' SEHIR, 1 BUTCE UNION ALL SELECT 'Y', 'Van', 2"_s;
    EXPECT_THAT(filtered(u"O'na"_s), ElementsAre(u"X"_s));
}

TEST_F(GridBox, ColumnCaptionsComeFromTheStatement) {
    // The first caption is a reference that is replaced by a text. The letters of the second are
    // what the Windows-1254 bytes of İ and Ş look like when read as Latin-1.
    box_.SQL = u"SELECT 'X' KOD, 1 AS '#44,255', 2 AS [ÝÞ]"_s;
    box_.AutoCreateColumns = true;
    Pick([](auto&, TcxGridTableView& view) {
        EXPECT_EQ(view.Column(1)->Caption(), u"Tamam"_s);
        EXPECT_EQ(view.Column(2)->Caption(), u"İŞ"_s);
    });
    box_.SQL = u"SELECT * FROM YOK"_s;
    EXPECT_THROW(ShowGridBox(box_), EZelvarWarning);
}

TEST_F(GridBox, NothingToShowOpensNoWindow) {
    // ShowGridBox is called directly below, since Pick expects a window to appear.
    box_.ListSource.clear();
    user_.Box(mrOk);
    EXPECT_FALSE(ShowGridBox(box_));
    EXPECT_THAT(user_.Shown, ElementsAre(u"Gösterilecek kayıt bulunamadı!"_s));
}

TEST_F(GridBox, PopupMenuKeepsTheExportsOfTheBox) {
    const OpenedDocuments opened;
    int sent = 0;
    box_.SentToExcel = [&] { ++sent; };
    Pick([](TfrmZelGridBox& window, auto&) {
        TMenuItem& menu = *window.Grd->PopupMenu()->Items();
        // Clicks every export. One of them must go to SentToExcel and one must open a page, as the
        // counts below require.
        for (TMenuItem* item : menu.Find(u"Gönder")->Items()) item->Click();
        menu.Find(u"Gruplama")->Click();
        EXPECT_TRUE(window.Grd->View()->GroupByBox());
    });
    EXPECT_EQ(sent, 1);
    ASSERT_EQ(opened.targets.size(), 1);
    QFile page(opened.targets[0]);
    ASSERT_TRUE(page.open(QIODevice::ReadOnly));
    EXPECT_THAT(page.readAll().toStdString(), HasSubstr("Iğdır"));
}

}  // namespace
