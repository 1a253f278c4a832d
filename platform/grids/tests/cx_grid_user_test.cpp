/*
 * Drives the shown grid with clicks, drags and keys, and compares the outcome with the state of
 * the view. The helpers turn a field and a row into a point on the grid's widget, using the column
 * widths and row positions of that moment. The window must therefore be shown and settled before a
 * point is computed, which the constructor sees to. Lists opened by a click are served with keys,
 * and dialogs and message boxes with answers prepared beforehand.
 */
#include <QApplication>
#include <QHeaderView>
#include <QPushButton>
#include <QTableView>
#include <QTest>

#include "platform/controls/standard.h"
#include "platform/grids/cx_filter_dialog.h"
#include "platform/grids/tests/staff_view.h"
#include "tests/support/user.h"

namespace {

// Shows the grid of CxGrid on the screen and uses it with mouse and keyboard.
class CxGridUser : public CxGrid {
protected:
    CxGridUser() {
        view_.SetGroupByBox(true);
        view_.SetQuickCustomization(true);
        form_.Show();
        Settle();
    }
    QTableView& Table() const { return *grid_.Widget()->findChild<QTableView*>(); }
    // Returns a point in the column, relative to the grid's widget.
    QPoint At(QStringView field, int y, int fromRight = 50) const {
        // Adds the visible, ungrouped columns up to this one to reach its right edge, then goes
        // back by fromRight. With widths of 100, AD gives 200 - 50 = 150, its middle. A negative
        // fromRight lands beyond the edge.
        int right = -fromRight;
        for (const TcxGridColumn* column : view_.Columns())
            if (column->Index() <= Column(field).Index() && column->Visible() && column->GroupIndex() < 0)
                right += column->Width();
        return Table().viewport()->mapTo(grid_.Widget(), QPoint(right, y));
    }
    QPoint Title(QStringView field, int fromRight = 50) const {
        // The titles lie above the viewport, so y is negative here: 10 pixels below the top of the
        // header.
        return At(field, 10 - Table().horizontalHeader()->height(), fromRight);
    }
    QPoint Cell(QStringView field, int row) const { return At(field, Table().rowViewportPosition(row) + 5); }
    void Click(QPoint at) { ClickAt(grid_, at.x(), at.y()); }
    void ClickTitle(QStringView field, Qt::KeyboardModifiers held) {
        QWidget* const titles = Table().horizontalHeader()->viewport();
        QTest::mouseClick(titles, Qt::LeftButton, held, titles->mapFrom(grid_.Widget(), Title(field)));
    }
    void Drag(QPoint from, QPoint to) {
        DragTo(grid_, from, grid_, grid_.ScreenToClient(grid_.Widget()->mapToGlobal(to)));
    }
    static void PressInList(std::initializer_list<Qt::Key> keys) {
        for (const Qt::Key key : keys) {
            // The popup is looked up anew for each key, since a key may close it. A failed
            // assertion leaves only this function; the calling test goes on.
            ASSERT_TRUE(QApplication::activePopupWidget());
            QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), key);
        }
        Settle();
    }
};

}  // namespace

TEST_F(CxGridUser, SortsByClickingOnTitles) {
    ClickTitle(u"SUBE", {});
    ClickTitle(u"UCRET", Qt::ShiftModifier);
    EXPECT_EQ(Shown(), u"IŞIK ali Şule Çiğdem");
    // A second click turns SUBE around, and Shift keeps UCRET as the next sort column.
    ClickTitle(u"SUBE", Qt::ShiftModifier);
    EXPECT_EQ(Shown(), u"Şule Çiğdem IŞIK ali");
    ClickTitle(u"AD", {});
    EXPECT_EQ(view_.SortColumns(), std::vector{&Column(u"AD")});
    // Ctrl takes the column out of the sorting, which brings back the order of the records.
    ClickTitle(u"AD", Qt::ControlModifier);
    EXPECT_EQ(Shown(), u"Şule ali Çiğdem IŞIK");
}

TEST_F(CxGridUser, MovesResizesAndGroupsColumnsByDragging) {
    Column(u"NO").Moving = false;
    // The drop point is 10 pixels right of the left edge of NO, yet UCRET ends up behind it.
    Drag(Title(u"UCRET"), Title(u"NO", 90));
    EXPECT_EQ(Column(u"UCRET").Index(), 1) << "not before the one that stays";
    // From 1 pixel inside the right edge to 39 beyond it makes 40 pixels, so 100 becomes 140.
    Drag(Title(u"AD", 1), Title(u"AD", -39));
    EXPECT_EQ(Column(u"AD").Width(), 140);

    Column(u"SUBE").Moving = false;
    // Moving only concerns the place among the titles: dropped on the group box, the column still
    // groups the rows and keeps its index.
    Drag(Title(u"SUBE"), QPoint(200, 10));
    EXPECT_EQ(Column(u"SUBE").Index(), 3);
    EXPECT_TRUE(view_.SortColumns().empty());
    EXPECT_EQ(Shown(), u"[Şube: İzmir] ali IŞIK [Şube: Merkez] Şule Çiğdem");
    // Row 0 is the title of İzmir, so the click closes that group. The keys then go down to
    // Merkez, close it, go back up and open İzmir.
    Click(Cell(u"AD", 0));
    EXPECT_EQ(Shown(), u"[Şube: İzmir] [Şube: Merkez] Şule Çiğdem");
    for (const char* key : {"Down", "Left", "Up", "Right"}) Press(key);
    EXPECT_EQ(Shown(), u"[Şube: İzmir] ali IŞIK [Şube: Merkez]");
    // Turns the order of the groups around. The click after it, to the right of the caption, ends
    // the grouping.
    Click(QPoint(15, 15));
    EXPECT_EQ(Shown(), u"[Şube: Merkez] [Şube: İzmir] ali IŞIK");
    Click(QPoint(Table().fontMetrics().horizontalAdvance(u"Şube"_s) + 36, 15));
    EXPECT_TRUE(view_.GroupColumns().empty());
    // Qt gives 0 as the width of a hidden column, so 100 means that it is shown again.
    EXPECT_EQ(Table().columnWidth(2), 100);
}

TEST_F(CxGridUser, FiltersByFilterRowValueListAndDialog) {
    view_.SetFilterRow(true);
    Settle();
    Click(At(u"AD", -10));
    Type(u"İ"_s);
    EXPECT_EQ(Shown(), u"ali Çiğdem");
    // Leaves the filter row for the first row, which is ali, record 1.
    Press("Down");
    EXPECT_EQ(view_.FocusedRecord(), 1);
    Click(QPoint(10, grid_.Height() - 10));
    EXPECT_FALSE(view_.IsFiltered());

    Click(Title(u"AD", 10));
    // The names are listed in Turkish order as ali, Çiğdem, IŞIK, Şule. Space marks the first and,
    // two further down, the third.
    PressInList({Qt::Key_Space, Qt::Key_Down, Qt::Key_Down, Qt::Key_Space});
    EXPECT_FALSE(view_.IsFiltered()) << "not before its button";
    PressInList({Qt::Key_Return});
    EXPECT_EQ(Shown(), u"ali IŞIK");
    EXPECT_FALSE(QApplication::activePopupWidget());

    Answers answers;
    // Must be ready before the click that opens the dialog. As çok is no number, Ok leaves the
    // dialog open, and only the 0 is accepted.
    answers.Box(mrOk).Form([](TForm& form) {
        auto& dialog = static_cast<TcxFilterDialog&>(form);
        dialog.FirstOperator->SetItemIndex(TcxCondition::Greater);
        dialog.FirstText->SetText(u"çok"_s);
        ClickOn(*dialog.Ok);
        EXPECT_EQ(dialog.ModalResult, mrNone);
        dialog.FirstText->SetText(u"0"_s);
        ClickOn(*dialog.Ok);
    });
    Column(u"UCRET").ValueType = ftFloat;
    Click(Title(u"UCRET", 10));
    ASSERT_TRUE(QApplication::activePopupWidget());
    // Picks the button by its place among the popup's buttons, so a new button before it would
    // change what is pressed.
    QApplication::activePopupWidget()->findChildren<QPushButton*>()[1]->click();
    // The filter on AD still holds and leaves 900 and -5, of which only 900 is greater than 0.
    EXPECT_EQ(Shown(), u"ali");
}

TEST_F(CxGridUser, HidesColumnsInColumnList) {
    Column(u"NO").VisibleForCustomization = false;
    // Going back 108 pixels in a column 100 wide ends 8 pixels left of it, in the head of the
    // indicator. The list there leaves out NO, so its first entry is AD.
    Click(Title(u"NO", 108));
    PressInList({Qt::Key_Space, Qt::Key_Return});
    EXPECT_TRUE(Column(u"NO").Visible());
    EXPECT_FALSE(Column(u"AD").Visible());
}

TEST_F(CxGridUser, EditsOnlyEditableCells) {
    TcxGridColumn& wage = Column(u"UCRET");
    wage.ValueType = ftFloat;
    wage.Editing = true;
    // Refuses record 1 alone. The second entry below must therefore change nothing, nor must the
    // one in AD, where Editing isn't set.
    view_.OnEditing = [](TObject*, int record, TcxGridColumn*, bool& allow) { allow = record != 1; };
    int changes = 0;
    view_.OnEditValueChanged = [&](TObject*, int, TcxGridColumn*) { ++changes; };
    const auto enter = [&](QStringView field, int row, const QString& text) {
        Click(Cell(field, row));
        Press("F2");
        Type(text);
        Press("Return");
    };
    enter(u"UCRET", 0, u"2.000,75"_s);
    enter(u"UCRET", 1, u"1"_s);
    enter(u"AD", 0, u"x"_s);
    Answers answers;
    answers.Box(mrOk);
    // This is no number: the message is answered with Ok, the earlier 2000.75 stays, and no
    // further change is counted.
    enter(u"UCRET", 0, u"çok"_s);
    EXPECT_EQ(view_.Value(0, 3), Variant(2000.75));
    EXPECT_EQ(changes, 1);

    TcxGridColumn& branch = Column(u"SUBE");
    branch.SetEditor(TcxGridColumn::edComboBox);
    branch.Items = {{u"Merkez"_s, u"Genel Merkez"_s}, {u"İzmir"_s, u"İzmir Şubesi"_s}};
    branch.Editing = true;
    Click(Cell(u"SUBE", 0));
    // Goes from Merkez to the next item. The first text of a pair is stored, the second is shown.
    for (const char* key : {"F2", "Down", "Return"}) Press(key);
    EXPECT_EQ(view_.Value(0, 2), Variant(u"İzmir"_s));
    EXPECT_EQ(view_.DisplayText(0, branch), u"İzmir Şubesi");

    TcxGridColumn& chosen = *view_.CreateColumn();
    chosen.SetFieldName(u"SEC"_s);
    chosen.SetEditor(TcxGridColumn::edCheckBox);
    chosen.Editing = true;
    // A single click already changes a check box, without F2, and Space turns it back.
    Click(Cell(u"SEC", 2));
    EXPECT_EQ(view_.ValueOf(2, chosen), Variant(true));
    Press("Space");
    EXPECT_EQ(view_.ValueOf(2, chosen), Variant(false));
    int pressed = -1;
    chosen.SetEditor(TcxGridColumn::edButton);
    chosen.OnButtonClick = [&](TcxGridColumn*, int record) { pressed = record; };
    Click(Cell(u"SEC", 3));
    EXPECT_EQ(pressed, 3);
}

TEST_F(CxGridUser, FindsRowByTypingAndFitsColumnsToWindow) {
    view_.IncSearch = true;
    Click(Cell(u"AD", 0));
    Type(u"ış"_s);
    EXPECT_EQ(view_.FocusedRecord(), 3);
    view_.SetColumnAutoWidth(true);
    form_.SetWidth(900);
    Settle();
    EXPECT_EQ(Table().horizontalHeader()->length(), Table().viewport()->width());
    EXPECT_EQ(Column(u"AD").Width(), 100) << "what it asks for stays";

    // Until now AD asked for 100 whatever the window made of it. A width set by hand makes the
    // columns ask for the widths they really have.
    Table().horizontalHeader()->resizeSection(0, 200);
    int asked = 0;
    for (const TcxGridColumn* column : view_.Columns()) asked += column->Visible() ? column->Width() : 0;
    EXPECT_EQ(asked, Table().horizontalHeader()->length()) << "until another width is given beside it";
}

TEST_F(CxGridUser, AddsAndDeletesRecordsOnlyIfAllowed) {
    view_.SetMultiSelect(true);
    Click(Cell(u"AD", 1));
    // No record changes, but Shift+Down extends the selection to rows 1 and 2, the two that go
    // after mrYes.
    for (const char* key : {"Ins", "Shift+Down", "Ctrl+Del"}) Press(key);
    EXPECT_EQ(view_.RecordCount(), 4);
    view_.Inserting = view_.Deleting = true;
    Answers answers;
    answers.Box(mrNo).Box(mrYes);
    Press("Ctrl+Del");
    EXPECT_EQ(view_.RecordCount(), 4);
    Press("Ctrl+Del");
    EXPECT_EQ(Shown(), u"Şule IŞIK");
    view_.FocusRecord(1);
    // The new record goes before the focused IŞIK. Its name is empty, hence the two blanks.
    Press("Ins");
    EXPECT_EQ(Shown(), u"Şule  IŞIK");
}

TEST_F(CxGridUser, RowHeightGrowsWithLongText) {
    view_.SetValue(1, 1, u"Üç satıra ancak sığacak kadar uzun bir ad"_s);
    view_.SetCellAutoHeight(true);
    Settle();
    EXPECT_GT(Table().rowHeight(1), 2 * Table().rowHeight(0));
    KeepPicture(form_, "grid_auto_height");
    // At 100 the text needed more than two lines. Now it fits into one, so the row must shrink to
    // the common height.
    Column(u"AD").SetWidth(400);
    Settle();
    EXPECT_EQ(Table().rowHeight(1), Table().rowHeight(0));
}
