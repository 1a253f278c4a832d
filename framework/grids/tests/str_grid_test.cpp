/*
 * Checks the string grid that is built from plain cells, by direct calls and by simulated keys,
 * mouse moves and menu clicks. The fixture gives it five columns, a side column 0 and four with
 * definitions, so definition i drives grid column i + 1. Row 0 shows the titles and data starts in
 * row 1. Tests that press keys or use the mouse show the form first and let it settle, because
 * focus and cell positions depend on it.
 */
#include "framework/grids/str_grid.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QMouseEvent>
#include <QWidget>

#include "framework/controls/zel_edit.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/form.h"
#include "platform/controls/menu.h"
#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

class StrGrid : public testing::Test {
protected:
    StrGrid() {
        grid_.SetParent(&form_);
        grid_.SetAlign(TControl::alClient);
        grid_.SetColCount(5);
        form_.SetBounds(0, 0, 500, 300);
        for (const QString& title : {u"Sicil No"_s, u"Adı"_s, u"Soyadı"_s, u"Ücreti"_s})
            grid_.StrColumns()->Add()->SetTitle(title);
    }
    void FillRows(const QStringList& names) {
        // The rows have to be there before they are written; the names go into column 2, the one
        // of definition 1.
        grid_.SetDataRowCount(int(names.size()));
        for (int i = 0; i < names.size(); ++i) grid_.SetZelCells(2, i + 1, names[i]);
    }

    CompanySession<> company_;
    TForm form_;
    TStrGrid grid_{&form_};
};

}  // namespace

TEST_F(StrGrid, ColumnDefinitionsSetTitlesAndWidths) {
    TStrColumns& columns = *grid_.StrColumns();
    EXPECT_EQ(grid_.Cells(4, 0), u"Ücreti");
    // The fifth definition needs a sixth grid column to show its title. Having none of its own, it
    // is called after its index 4.
    grid_.SetColCount(6);
    EXPECT_EQ(columns.Add()->Title(), u"Column4");
    EXPECT_EQ(grid_.Cells(5, 0), u"Column4");
    TStrColumn& name = *columns.Item(1);
    name.SetColVisible(false);
    name.SetWidth(120);
    EXPECT_EQ(grid_.ColWidths(2), -1) << "a hidden column stays hidden";
    // The column comes back at the default width, whatever was set while it was hidden.
    name.SetColVisible(true);
    EXPECT_EQ(grid_.ColWidths(2), grid_.DefaultColWidth());
    name.SetTitle(u"#-1466"_s);
    EXPECT_EQ(grid_.Cells(2, 0), u"Gönder") << "a text by number";
    name.ZDSType = zdstTutar;
    name.ZDSVal[zdstTutar] = 2;
    EXPECT_EQ(name.NumberText(1234.5), u"1.234,50");
    EXPECT_THROW(columns.GetStrColumn(9), EListError);
}

TEST_F(StrGrid, ArrowKeysSkipDisabledColumns) {
    form_.Show();
    Settle();
    grid_.SetFocus();
    grid_.MoveTo(1, 1);
    // Definition 1 is grid column 2, so Right goes from 1 straight to 3 and Left back to 1.
    grid_.StrColumns()->Item(1)->ColEnabled = false;
    Press("Right");
    EXPECT_EQ(grid_.Col(), 3);
    Press("Left");
    EXPECT_EQ(grid_.Col(), 1);
    // This disables grid columns 2 to 4, so the key finds no target and the cursor stays.
    for (int i = 1; i < 4; ++i) grid_.StrColumns()->Item(i)->ColEnabled = false;
    Press("Right");
    EXPECT_EQ(grid_.Col(), 1) << "none can be chosen";

    int opened = 0;
    grid_.OnDblClick = [&](TObject*) { ++opened; };
    // Space does the same as a double click on the current cell.
    Press("Space");
    EXPECT_EQ(opened, 1);
    grid_.SetZelCells(1, 1, u"0012"_s);
    Press("Ctrl+C");
    EXPECT_EQ(Clipboard().AsText(), u"0012");
}

TEST_F(StrGrid, RemovingLinesKeepsOneEmptyLine) {
    FillRows({u"Ayşe"_s, u"Ali"_s, u"İpek"_s});
    // Row 2 holds Ali, so İpek moves up into it. The next call leaves one line, and the third can
    // only empty that.
    grid_.SetRow(2);
    grid_.RemoveActiveLine();
    EXPECT_EQ(grid_.DataRowCount(), 2);
    EXPECT_EQ(grid_.GetZelCells(2, 2), u"İpek");
    grid_.RemoveActiveLine();
    grid_.RemoveActiveLine();
    EXPECT_EQ(grid_.DataRowCount(), 1);
    EXPECT_EQ(grid_.GetZelCells(2, 1), u"") << "the last line is emptied, not removed";
    FillRows({u"Ayşe"_s, u"Ali"_s});
    grid_.ClearAllLines();
    // The two rows are the titles and one empty line.
    EXPECT_EQ(grid_.RowCount(), 2);
    EXPECT_EQ(grid_.GetZelCells(2, 1), u"");
}

TEST_F(StrGrid, MarkingRowAlsoMarksRowsWithSameTexts) {
    FillRows({u"Ayşe"_s, u"Ali"_s, u"Ali"_s});
    // Row 0 with cpDisable stands for all rows, and the result tells whether a mark was taken
    // away: false here, true once rows are marked. Likewise cpEnable is true only when the mark is
    // new, and cpCheck just asks.
    EXPECT_FALSE(grid_.SetRowColor(0, TStrGrid::cpDisable));
    EXPECT_TRUE(grid_.SetRowColor(2, TStrGrid::cpEnable));
    EXPECT_FALSE(grid_.SetRowColor(2, TStrGrid::cpEnable));
    EXPECT_TRUE(grid_.SetRowColor(3, TStrGrid::cpCheck)) << "it shows the same";
    EXPECT_FALSE(grid_.SetRowColor(1, TStrGrid::cpCheck));
    EXPECT_TRUE(grid_.SetRowColor(0, TStrGrid::cpDisable));
    EXPECT_FALSE(grid_.SetRowColor(2, TStrGrid::cpCheck));
}

TEST_F(StrGrid, ColumnSearchSelectsRowWithTypedText) {
    FillRows({u"Ayşe"_s, u"Ali"_s, u"İpek"_s});
    form_.Show();
    Settle();
    // The search works on the column under the given x, taken here from the title of column 2.
    ASSERT_TRUE(grid_.ShowZelEdit(grid_.CellRect(2, 0).center().x()));
    EXPECT_TRUE(grid_.ZelEdit()->Focused());
    Type(u"İpek"_s);
    Press("Return");
    EXPECT_EQ(grid_.Row(), 3);
    EXPECT_EQ(grid_.Col(), 2);
    EXPECT_FALSE(grid_.ZelEdit()->Visible());
    EXPECT_TRUE(grid_.Focused());
    // The second search finds nothing and leaves the row where the first one put it. The x of 5000
    // below lies right of the last column, so no editor opens.
    grid_.ShowZelEdit(grid_.CellRect(2, 0).center().x());
    Type(u"ali"_s);
    Press("Return");
    EXPECT_EQ(grid_.Row(), 3) << "letters count as they are written";
    EXPECT_FALSE(grid_.ShowZelEdit(5000));
}

TEST_F(StrGrid, SendMenuPassesGridToExportAndChartLibraries) {
    TMenuItem& menu = *grid_.MenuItem();
    EXPECT_EQ(menu.Caption(), u"Gönder");
    menu.Find(u"Excel")->Click();  // does nothing, because the library is missing
    // From here on the library is found but lacks the function, so the click throws until
    // GridAktar is exported.
    OfferedLibrary library(u"RoviZoze.DLL"_s);
    EXPECT_THROW(menu.Find(u"Excel")->Click(), Exception);
    int kind = 0;
    TObject* sent = nullptr;
    library.Export<void(DataGlobal, TObject*, int)>("GridAktar", [&](DataGlobal, TObject* grid, int as) {
        sent = grid;
        kind = as;
    });
    menu.Find(u"Excel")->Click();
    EXPECT_EQ(sent, &grid_);
    EXPECT_EQ(kind, 1);
    OfferedLibrary charts(u"ZelChart.DLL"_s);
    EXPECT_THROW(menu.Find(u"Grafik Hazırla")->Click(), Exception);
    charts.Export<bool(TObject*, DataGlobal)>("PrepChartByGrid", [&](TObject* grid, DataGlobal) {
        sent = grid;
        return true;
    });
    // The Excel click left the grid in here, so without the reset the check would hold even if the
    // chart function were not called.
    sent = nullptr;
    menu.Find(u"Grafik Hazırla")->Click();
    EXPECT_EQ(sent, &grid_);
}

TEST_F(StrGrid, AppliesSecurityRuleOfFormToColumn) {
    TZFDRule rule;
    // The rule's number is the index of the definition: 3 is grid column 4, and 4 is one past the
    // last.
    rule.Column = 3;
    rule.Enabled = rule.Visible = false;
    EXPECT_EQ(grid_.Perform(1101, HandleOf(&rule)), 1);
    EXPECT_EQ(grid_.ColWidths(4), -1);
    EXPECT_FALSE(grid_.StrColumns()->Item(3)->ColEnabled);
    rule.Column = 4;
    try {
        grid_.Perform(1101, HandleOf(&rule));
        // Reached only if Perform does not throw. The exception is caught by hand because its
        // message is checked as well.
        ADD_FAILURE() << "there is no such column";
    } catch (const EZelvarWarning& warning) {
        EXPECT_TRUE(warning.Message().startsWith(u"Form bazı güvenlik hatası\r\n"));
    }
}

TEST_F(StrGrid, BestFitWidensColumnsAndFocusScrollsToThem) {
    // The long title needs more than 150 pixels, while column 2 has far more room than it needs
    // and must keep it.
    grid_.StrColumns()->Item(0)->SetTitle(u"Sosyal Güvenlik Sicil Numarası"_s);
    grid_.StrColumns()->Item(1)->SetWidth(300);
    grid_.StrColumns()->Item(2)->SetColVisible(false);
    grid_.ApplyBestFit();
    EXPECT_GT(grid_.ColWidths(1), 150);
    EXPECT_EQ(grid_.ColWidths(2), 300) << "none gets narrower";
    EXPECT_EQ(grid_.ColWidths(3), -1);

    auto* wage = new TZelEdit(&form_);
    wage->SetParent(&form_);
    wage->SetAlign(TControl::alTop);
    grid_.StrColumns()->Item(3)->FocusControl = wage;
    // The grid takes the focus at the start; otherwise the edit could get it and scroll before
    // LeftCol is first read.
    form_.SetActiveControl(&grid_);
    form_.Show();
    Settle();
    EXPECT_EQ(grid_.LeftCol(), 1);
    // Focus on the linked control scrolls the grid to column 4, the one of definition 3.
    wage->SetFocus();
    Settle();
    EXPECT_EQ(grid_.LeftCol(), 4);
}

TEST_F(StrGrid, HintShowsDateInWordsAndCutText) {
    // One text for each case: a date, which is put into words, a name too long for its column, and
    // a name that fits and needs no hint.
    FillRows({u"15.03.2024"_s, u"Abdurrahman Nureddin"_s, u"Ali"_s});
    form_.Show();
    Settle();
    const auto hintAt = [&](int row) {
        grid_.MoveTo(2, row);
        const QPoint at = grid_.CellRect(2, row).center();
        // The cells are drawn by a child widget, so the move is sent to the child under the point,
        // in coordinates of the grid.
        QMouseEvent move(QEvent::MouseMove, at, grid_.ClientToScreen(at), Qt::NoButton, Qt::NoButton, {});
        QCoreApplication::sendEvent(grid_.Widget()->childAt(at), &move);
        Settle();
        return grid_.Hint;
    };
    EXPECT_EQ(hintAt(1), u"15 Mart 2024 Cuma");
    EXPECT_EQ(hintAt(2), u"Abdurrahman Nureddin");
    EXPECT_EQ(hintAt(3), u"");
}
