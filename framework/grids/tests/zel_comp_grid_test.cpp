/*
 * Drives a TZelCompGrid with keys, mouse and clipboard, and follows a cell's text on its way
 * through the editor that is laid over the cell. Opening the editor copies the text into it.
 * Return, Tab or a move to another cell of the grid writes it back, while Escape or a click on
 * another control drops it. Each test starts on the cell in column 2, row 1, which holds 30.
 */
#include "framework/grids/zel_comp_grid.h"

#include <gtest/gtest.h>

#include "framework/controls/zel_edit.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/edit.h"
#include "platform/controls/form.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

// The grid has two rows. The name in column 1 can't be edited, the day and the amount behind it can.
class CompGrid : public testing::Test {
protected:
    CompGrid() {
        form_->SetBounds(0, 0, 500, 300);
        for (TWinControl* control : {static_cast<TWinControl*>(grid_), static_cast<TWinControl*>(other_),
                                     static_cast<TWinControl*>(day_), static_cast<TWinControl*>(amount_)})
            control->SetParent(form_.get());
        grid_->SetBounds(0, 0, 400, 200);
        other_->SetBounds(0, 220, 100, 24);
        grid_->SetColCount(4);
        grid_->SetRowCount(3);
        // Entry i serves column i + 1, as column 0 has none: entry 0 is empty and leaves column 1
        // without an editor, entry 1 gives day_ to column 2 and entry 2 gives amount_ to column 3.
        for (TWinControl* editor : {static_cast<TWinControl*>(nullptr), static_cast<TWinControl*>(day_),
                                    static_cast<TWinControl*>(amount_)}) {
            grid_->ColumnControls()->Add()->SetCtrl(editor);
            if (editor) editor->SetVisible(false);
        }
        grid_->SetZelCells(2, 1, u"30"_s);
        form_->Show();
        Settle();
        grid_->SetFocus();
        grid_->MoveTo(2, 1);
    }

    CompanySession<> company_;
    std::unique_ptr<TForm> form_{CreateComponent<TForm>()};
    // The controls are owned by form_, which therefore has to be declared before them.
    TZelCompGrid* grid_ = new TZelCompGrid(form_.get());
    TEdit* other_ = new TEdit(form_.get());
    TEdit* day_ = new TEdit(form_.get());
    TEdit* amount_ = new TEdit(form_.get());
};

}  // namespace

TEST_F(CompGrid, TypingOpensEditorAndTabMovesToNextCell) {
    Press("F2");
    ASSERT_TRUE(day_->Focused());
    EXPECT_EQ(day_->Text(), u"30");
    Press("Escape");
    EXPECT_FALSE(day_->Visible());
    EXPECT_TRUE(grid_->Focused());
    EXPECT_EQ(grid_->Col(), 2);

    // Unlike F2, a typed character replaces the text of the cell: the result is 2, not 302.
    Type(u"2"_s);
    ASSERT_TRUE(day_->Focused());
    EXPECT_EQ(day_->Text(), u"2");
    Type(u"5"_s);
    Press("Tab");
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"25");
    EXPECT_EQ(grid_->Col(), 3);
    EXPECT_FALSE(amount_->Visible()) << "the next cell is chosen, not opened";
    Press("Space");
    // Return goes on to the next cell that has an editor. Behind column 3 of row 1 that is column
    // 2 of row 2, as column 1 is passed over.
    Press("Return");
    EXPECT_EQ(grid_->Row(), 2);
    EXPECT_EQ(grid_->Col(), 2);
    grid_->MoveTo(3, 2);
    Press("F2");
    Press("Tab");
    EXPECT_EQ(grid_->Row(), 1) << "behind the last cell comes the first";
}

TEST_F(CompGrid, MovingFocusToAnotherControlDiscardsInput) {
    Press("F2");
    day_->SetText(u"7"_s);
    ClickOn(*other_);
    EXPECT_TRUE(other_->Focused());
    EXPECT_FALSE(day_->Visible());
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"30");
    grid_->SetFocus();
    Press("F2");
    day_->SetText(u"8"_s);
    const QPoint below = grid_->CellRect(3, 2).center();
    // This click stays within the grid, so the 8 is stored, whereas the 7 above was lost to the
    // other control.
    ClickAt(*grid_, below.x(), below.y());
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"8");
    EXPECT_EQ(grid_->Row(), 2);
    EXPECT_EQ(grid_->Col(), 3);
}

TEST_F(CompGrid, FormMayRefuseEditingAndReplaceInput) {
    grid_->OnCheckDataValue = [](TObject*, int, int row, bool& can) { can = row != 1; };
    Press("F2");
    EXPECT_FALSE(day_->Visible());
    grid_->OnCheckDataValue.Clear();
    // The handler receives the text by reference, and what it leaves there is stored. The editor
    // still shows 30 until Return writes the cell.
    grid_->OnSetDataValue = [](TObject*, int, int, QString& text) { text = u"otuz"_s; };
    grid_->SetValue(u"30"_s);
    EXPECT_EQ(day_->Text(), u"30");
    Press("Return");
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"otuz");
    EXPECT_THROW(grid_->ColumnControls()->Add()->SetCtrl(grid_), EComponentError);
}

TEST_F(CompGrid, NumberEditorRefusesTypedAndPastedLetters) {
    auto* number = new TZelEdit(form_.get());
    number->TypeOfField = TZelEdit::taInteger;
    number->SetVisible(false);
    number->SetParent(form_.get());
    grid_->ColumnControls()->Item(1)->SetCtrl(number);
    // The editor opens but the letter is refused, so the old text stays instead of being replaced.
    Type(u"x"_s);
    EXPECT_EQ(number->Text(), u"30");
    Press("Escape");
    Type(u"12"_s);
    Press("Return");
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"12");

    Answers user;
    // Refusing the pasted word shows a message, which needs its answer queued beforehand.
    user.Box(mrOk);
    grid_->MoveTo(2, 1);
    Clipboard().SetAsText(u"yok"_s);
    Press("Ctrl+V");
    Press("Return");
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"12") << "what is no number is refused";
    grid_->MoveTo(2, 1);
    Clipboard().SetAsText(u"15\r\n"_s);
    Press("Ctrl+V");
    Press("Return");
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"15");
}

TEST_F(CompGrid, PasteAndSetTextFillCellThroughEditor) {
    Clipboard().SetAsText(u" 28\r\n"_s);
    Press("Ctrl+V");
    EXPECT_EQ(day_->Text(), u"28");
    // SetText goes the whole way in one call: it fills the cell through the editor and moves on to
    // column 3.
    EXPECT_TRUE(grid_->SetText(u"29"_s));
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"29");
    EXPECT_EQ(grid_->Col(), 3);
    grid_->SetCol(1);
    EXPECT_FALSE(grid_->SetText(u"31"_s)) << "that column has no editor";
}

TEST_F(CompGrid, EditorClosesWhenItsCellOrGridDisappears) {
    const QPoint title = grid_->CellRect(2, 0).center();
    Press("F2");
    DoubleClickAt(*grid_, title.x(), title.y());
    EXPECT_FALSE(day_->Visible() || amount_->Visible());

    grid_->SetRowCount(100);
    grid_->MoveTo(2, 2);
    Type(u"9"_s);
    grid_->SetTopRow(2);
    // The cell is still in view, so its editor moves along. The editor is a child of the form,
    // which is why the cell's position is converted to form coordinates.
    EXPECT_EQ(day_->Top(), form_->ScreenToClient(grid_->ClientToScreen(grid_->CellRect(2, 2).topLeft())).y());
    grid_->SetTopRow(50);
    EXPECT_FALSE(day_->Visible());
    EXPECT_EQ(grid_->GetZelCells(2, 2), u"9");

    grid_->MoveTo(2, 1);
    // An exception from the handler reaches the caller, but the editor must be closed by then and
    // the cell unchanged.
    grid_->OnSetDataValue = [](TObject*, int, int, QString&) { throw Exception(u"Olmaz"_s); };
    EXPECT_THROW(grid_->SetText(u"40"_s), Exception);
    EXPECT_FALSE(day_->Visible());
    EXPECT_EQ(grid_->GetZelCells(2, 1), u"30");

    Press("F2");
    // The editor outlives the grid, so the grid has to hide it and take its handler out of OnExit;
    // otherwise day_ would call a deleted object.
    delete grid_;
    EXPECT_FALSE(day_->Visible());
    EXPECT_FALSE(day_->OnExit);
}
