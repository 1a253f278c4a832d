/*
 * Operates the spreadsheet control in a shown window as a user would, with keys, clicks, drags and
 * menu commands, and then checks the cells, the selection, the clipboard or the places on screen.
 * Keys go to whatever has the focus, so the fixture shows the form and focuses the control before
 * a test begins. Choose runs a command through the real context menu, which also proves that the
 * command is offered. ChooseAndEnter adds prepared answers for the dialog that such a command
 * opens. Tests use the cells directly where the way of entry doesn't matter.
 */
#include "platform/workbook/spread_sheet.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>
#include <QTabBar>
#include <QTest>

#include "platform/controls/button.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/form.h"
#include "platform/controls/standard.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/table_view_controller.h"
#include "platform/workbook/sheet_text_form.h"
#include "tests/support/opened_documents.h"
#include "tests/support/user.h"

namespace {

struct SpreadSheet : testing::Test {
    SpreadSheet() {
        control.SetParent(&form);
        control.SetAlign(TControl::alClient);
        form.SetWidth(760);
        form.SetHeight(420);
        form.Show();
        // The form must be visible by now, since a hidden control can't take the keyboard focus.
        control.SetFocus();
        Settle();
        // The clipboard outlives a single test. Cells left there would make the paste commands
        // available where a test expects that nothing has been copied.
        Clipboard().Clear();
    }
    void Fill(int row, const QStringList& entries) {
        // Goes the same way as typed text, so "5" becomes a number and "=A1+B1" a formula.
        for (int column = 0; column < entries.size(); ++column) EnterText(cells, {row, column}, entries[column]);
    }
    QPoint Middle(CellPosition cell) { return control.CellRect(cell).center(); }
    void Click(CellPosition cell) { ClickAt(control, Middle(cell).x(), Middle(cell).y()); }
    QString Value(CellPosition at) { return cells.Value(at).AsText(); }
    // An x of 5 lies within the row headings, left of the cells.
    QPoint RowHeading(int row) { return {5, Middle({row, 0}).y()}; }

    // Chooses a command from the context menu at this point. Returns false if the menu doesn't offer it.
    bool Choose(QPoint at, const QString& command) {
        // The event goes to the innermost widget at this point, as a real mouse event would, so
        // the position has to be converted to that widget's coordinates.
        QWidget* const below = control.Widget()->childAt(at);
        QContextMenuEvent event(QContextMenuEvent::Mouse, below->mapFrom(control.Widget(), at),
                                control.ClientToScreen(at));
        QApplication::sendEvent(below, &event);
        auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        if (!menu) return false;
        bool isOffered = false;
        // A separate list, because commands of submenus are added to it while the menu's own list
        // is being walked.
        QList<QAction*> actions = menu->actions();
        for (const QAction* action : menu->actions()) {
            // Commands in a disabled submenu can't be reached by a user, so they count as not
            // offered.
            if (!action->menu() || !action->isEnabled()) continue;
            // The submenu is never opened here, so this signal gives it the chance to fill itself
            // before its commands are read.
            Q_EMIT action->menu()->aboutToShow();
            actions += action->menu()->actions();
        }
        for (QAction* action : actions) {
            // The text is compared with its & sign, so the access key is checked along with the
            // name.
            if (action->text() != command || !action->isEnabled()) continue;
            isOffered = true;
            action->trigger();
        }
        // Closed only after the command has run, including any dialog it opened.
        menu->close();
        form.Widget()->activateWindow();  // a real window system would do this by itself
        Settle();
        return isOffered;
    }

    // Chooses a command that asks for a text, and enters `texts` one after the other. All but the last must be refused.
    bool ChooseAndEnter(CellPosition cell, const QString& command, const QStringList& texts) {
        // The answers must be ready before the command is chosen, because the dialog appears while
        // the command is still running.
        Answers answers;
        answers.Form([&](TForm& shown) {
            auto& question = dynamic_cast<TSheetTextForm&>(shown);
            for (const QString& text : texts) {
                // Still no result means that the dialog stayed open after the previous text was
                // refused.
                EXPECT_EQ(question.ModalResult, TControl::mrNone);
                dynamic_cast<TCustomEdit&>(*question.ActiveControl()).SetText(text);
                ClickOn(*question.Ok);
            }
        });
        // Each refused text brings up one message box. The last text is accepted, so two texts
        // need one answer.
        for (qsizetype refused = 1; refused < texts.size(); ++refused) answers.Box(mrOk);
        return Choose(Middle(cell), command);
    }

    // The order of these members matters: each one below is initialized from the one above it.
    TForm form{nullptr};
    TdxSpreadSheet& control = *new TdxSpreadSheet(&form);
    TdxSpreadSheetTableView& view = control.ActiveSheet();
    Worksheet& cells = view.Cells();
};

}  // namespace

TEST_F(SpreadSheet, TypedEntryIsStoredAndCanBeCorrected) {
    // A default and cancel button normally takes Enter and Esc from the whole form. It is here to
    // show that the cell gets them first while the user types.
    auto* const cancel = new TButton(&form);
    cancel->SetParent(&form);
    cancel->SetAlign(TControl::alBottom);
    cancel->SetCancel(true);
    cancel->SetDefault(true);
    cancel->OnClick = [](TObject*) { ADD_FAILURE() << "Enter and Esc belong to the cell"; };

    Type(u"Ayşe"_s);
    Press("Tab");
    Type(u"1.500,25"_s);
    Press("Return");
    // Tab led from A1 to B1 and Return from there down to B2, so this formula is in B2.
    Type(u"=B1*"_s);
    {
        Answers answers;
        answers.Box(mrOk);
        Press("Return");
        EXPECT_EQ(answers.Shown.size(), 1);
    }
    ASSERT_TRUE(control.IsEditing()) << "to be corrected";
    // The refused text is still in the editor, so this completes it to =B1*2, which gives 3000,5.
    Type(u"2"_s);
    Press("Up");
    EXPECT_EQ(Value({0, 0}) + u' ' + Value({1, 1}), u"Ayşe 3000,5"_s);

    Type(u"9"_s);
    // Up has stored the formula and moved to B1. Esc drops the 9 typed there; then Backspace turns
    // 1500,25 into 1500,2, and the click stores it, so B2 becomes 3000,4.
    Press("Esc");
    Press("F2");
    Press("Backspace");
    Click({4, 4});
    EXPECT_EQ(Value({1, 1}), u"3000,4"_s);
    EXPECT_EQ(view.FocusedCell(), (CellPosition{4, 4}));
    EXPECT_EQ(cells.Count(Axis::Rows), 2) << "to visit a cell does not create it";

    cells.SetValue({4, 4}, 1.0 / 3);
    DoubleClickAt(control, Middle({4, 4}).x(), Middle({4, 4}).y());
    EXPECT_TRUE(control.IsEditing());
    Press("Return");
    // The editor shows a shortened text for 1/3. Leaving it unchanged must not store that text in
    // place of the exact number.
    EXPECT_EQ(cells.Value({4, 4}).AsNumber(), 1.0 / 3);
}

TEST_F(SpreadSheet, MouseKeysAndCodeChangeSameSelection) {
    Fill(7, {u"a"_s, u"b"_s, u"c"_s});
    DragTo(control, Middle({1, 1}), control, Middle({3, 2}));
    EXPECT_EQ(view.Selection(), (std::vector<CellArea>{{{1, 1}, {3, 2}}}));
    view.Select(CellArea::Of({5, 0}));
    Press("Shift+Right");
    EXPECT_EQ(view.Selection(), (std::vector<CellArea>{{{5, 0}, {5, 1}}}));
    Press("Ctrl+End");
    // Only row 8 has been filled, so the last used cell is C8.
    EXPECT_EQ(view.FocusedCell(), (CellPosition{7, 2}));
    ClickAt(control, Middle({0, 1}).x(), 5);
    EXPECT_EQ(view.Selection(), std::vector{CellArea::OfLines(Axis::Columns, 1, 1)});
    Press("Del");
    // The whole column B is selected, so only the b in row 8 is cleared.
    EXPECT_EQ(Value({7, 0}) + Value({7, 1}) + Value({7, 2}), u"ac"_s);

    // The right edge of the first column heading, where dragging changes the column's width
    // instead of selecting.
    const QPoint edge(control.CellRect({0, 0}).right(), 5);
    DragTo(control, edge, control, edge + QPoint(40, 0));
    EXPECT_EQ(cells.SizeOf(Axis::Columns, 0), Worksheet::UsualSize(Axis::Columns) + 40);
}

TEST_F(SpreadSheet, CopiedCellsKeepFormulasAndFormats) {
    Fill(0, {u"iki\tsatır\n\"x\""_s, {}, u"=$B$1+B1"_s});
    cells.SetNumber({0, 1}, 1234.567, u"#,##0.00"_s);
    view.Select({{0, 0}, {0, 2}});
    Press("Ctrl+C");
    const QString text = Clipboard().AsText();
    // Other programs get the shown text, so 1234,567 is rounded to 1.234,57. The text with a tab
    // and a line break is quoted, and its own quotes are doubled.
    EXPECT_EQ(text, u"\"iki\tsatır\n\"\"x\"\"\"\t1.234,57\t2469,134\r\n"_s);
    Click({2, 1});
    Press("Ctrl+V");
    EXPECT_EQ(Value({2, 2}), u"1234,567"_s);
    EXPECT_EQ(cells.Style({2, 2}).numberFormat, u"#,##0.00"_s);
    // The paste went one column right and two rows down, so B1 became C3, while $B$1 stayed. The
    // number above also kept its third decimal, so the cells weren't read from the shown text.
    EXPECT_EQ(EntryText(cells, {2, 3}), u"=$B$1+C3"_s);

    // Pasting left the pasted cells selected, so this cuts B3 to D3.
    Press("Ctrl+X");
    Click({3, 1});
    Press("Ctrl+V");
    EXPECT_EQ(Value({2, 2}), QString());
    EXPECT_EQ(EntryText(cells, {3, 3}), u"=$B$1+C4"_s);

    // Setting plain text replaces the copied cells, so the next paste has only the text to go by
    // and gets 1234,57. A quote that doesn't enclose a whole entry is kept, and the invalid
    // formula =1+ stays text.
    Clipboard().SetAsText(text + u"\"Ak\" Ltd\t=1+\t\n"_s);
    Click({5, 0});
    Press("Ctrl+V");
    EXPECT_EQ(Value({5, 0}), Value({0, 0}));
    EXPECT_EQ(cells.Value({5, 1}).AsNumber(), 1234.57);
    EXPECT_EQ(Value({6, 0}) + Value({6, 1}), u"\"Ak\" Ltd=1+"_s);
    EXPECT_EQ(view.Selection(), (std::vector<CellArea>{{{5, 0}, {6, 2}}}));

    view.Select(CellArea::Of({LineLimit(Axis::Rows) - 1, 0}));
    // Two rows don't fit when pasting starts at the last one. The paste must fail as a whole, so
    // the row count stays at 7.
    EXPECT_THROW(view.PasteFromClipboard(), ESpreadSheetError);
    EXPECT_EQ(cells.Count(Axis::Rows), 7);
}

TEST_F(SpreadSheet, MenuOffersOnlyAllowedRowCommands) {
    for (int row = 0; row < 3; ++row) Fill(row, {QString::number(row + 1)});
    EXPECT_FALSE(Choose(Middle({1, 0}), u"&Insert"_s)) << "rows or columns?";
    EXPECT_TRUE(Choose(RowHeading(1), u"&Insert"_s));
    EXPECT_TRUE(Choose(RowHeading(0), u"&Delete"_s));
    // Inserting put an empty row between 1 and 2; deleting the first row then left the empty one
    // on top.
    EXPECT_EQ(Value({0, 0}) + u',' + Value({1, 0}), u",2"_s);
    EXPECT_TRUE(Choose(RowHeading(1), u"&Hide"_s));
    EXPECT_EQ(control.CellRect({1, 0}).height(), 0);
    // A hidden row can't be clicked, so it is reached by selecting everything around it.
    Press("Ctrl+A");
    EXPECT_TRUE(Choose(Middle({0, 0}), u"&Unhide"_s));
    EXPECT_GT(control.CellRect({1, 0}).height(), 0);

    control.OptionsBehavior = {.Editing = false, .Inserting = false, .Deleting = false, .Protected = true};
    Click({1, 0});
    for (const QString& command :
         {u"&Insert"_s, u"&Delete"_s, u"&Hide"_s, u"Cu&t"_s, u"&Paste"_s, u"Clear Co&ntents"_s})
        EXPECT_FALSE(Choose(RowHeading(1), command)) << command.toStdString();
    // Gives Ctrl+V something to paste, so that the unchanged value below shows that the paste was
    // refused.
    Clipboard().SetAsText(u"x"_s);
    Type(u"y"_s);
    for (const char* keys : {"Del", "Ctrl+V", "Ctrl+X", "F2"}) Press(keys);
    EXPECT_FALSE(control.IsEditing());
    EXPECT_EQ(Value({1, 0}), u"2"_s);
}

TEST_F(SpreadSheet, PasteSpecialPastesOnlyChosenParts) {
    struct Case {
        QString command;
        // These tell which properties must arrive with the paste; the value 42 is expected in
        // every case.
        bool formula, numberFormat, bold, width;
    };
    const Case cases[] = {
        {u"&Values"_s, false, false, false, false},
        {u"V&alues and Number Formatting"_s, false, true, false, false},
        {u"Valu&es and Source Formatting"_s, false, true, true, false},
        {u"&Formulas"_s, true, false, false, false},
        {u"F&ormulas and Number Formatting"_s, true, true, false, false},
        {u"&Keep Source Formatting"_s, true, true, true, false},
        {u"Keep Source Column &Widths"_s, true, true, true, true},
    };
    Fill(0, {u"=2*21"_s});
    cells.SetStyle({0, 0}, CellStyle{.font = {.bold = true}, .numberFormat = u"0.00"_s});
    cells.SetSize(Axis::Columns, 0, 123);
    Click({0, 0});
    EXPECT_FALSE(Choose(Middle({0, 0}), u"&Values"_s)) << "nothing is copied";
    view.CopyToClipboard();
    // Each case pastes into a fresh row of column B, so nothing is left over from the one before.
    // The width belongs to the whole column, so the case that changes it has to come last.
    CellPosition at{0, 1};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.command.toStdString());
        ++at.row;
        view.Select(CellArea::Of(at));
        ASSERT_TRUE(Choose(Middle(at), each.command));
        EXPECT_EQ(Value(at), u"42"_s);
        EXPECT_EQ(cells.Find(at)->Formula() != nullptr, each.formula);
        EXPECT_EQ(cells.Style(at).numberFormat == u"0.00", each.numberFormat);
        EXPECT_EQ(cells.Style(at).font.bold, each.bold);
        EXPECT_EQ(cells.SizeOf(Axis::Columns, 1) == 123, each.width);
    }
}

TEST_F(SpreadSheet, MergingAsksBeforeDeletingAmounts) {
    Fill(0, {u"5"_s, u"7"_s, u"=A1+B1"_s});
    view.Select({{0, 0}, {0, 1}});
    Answers answers;
    // The first merge is declined and the second confirmed.
    answers.Box(mrNo).Box(mrYes);
    EXPECT_TRUE(Choose(Middle({0, 0}), u"&Merge Cells"_s));
    // The command counts as chosen, but after the No both amounts are still there: 5 + 7 = 12.
    EXPECT_EQ(Value({0, 2}), u"12"_s);
    EXPECT_FALSE(Choose(Middle({0, 0}), u"U&nmerge Cells"_s));
    EXPECT_TRUE(Choose(Middle({0, 0}), u"&Merge Cells"_s));
    // The merge kept only the first cell, so the 7 is gone from the sum.
    EXPECT_EQ(Value({0, 2}), u"5"_s);
    EXPECT_TRUE(Choose(Middle({0, 0}), u"U&nmerge Cells"_s));
    EXPECT_TRUE(cells.MergedAreas().empty());
}

TEST_F(SpreadSheet, PastingNeverHidesAmountUnderMergedCells) {
    Fill(0, {u"5"_s, u"7"_s});
    Fill(1, {u"0"_s, u"0"_s, u"=A2+B2"_s});
    const CellArea merged{{1, 0}, {1, 1}};
    cells.Merge(merged);
    const auto paste = [&](const CellArea& from) {
        view.Select(from);
        view.CopyToClipboard();
        view.Select(merged);
        view.PasteFromClipboard();
    };
    paste(CellArea::Of({0, 0}));
    // A single cell fits into the merged area, which stays merged.
    EXPECT_EQ(Value({1, 2}), u"5"_s);
    EXPECT_EQ(cells.MergedAreas().size(), 1u);
    paste({{0, 0}, {0, 1}});
    // The second amount would be covered by the merged cell and still be added by the formula. The
    // area is therefore split, and both 5 and 7 can be seen.
    EXPECT_EQ(Value({1, 2}), u"12"_s);
    EXPECT_TRUE(cells.MergedAreas().empty());
}

TEST_F(SpreadSheet, CommentAndLinkMoveWithTheirCell) {
    // Records the addresses that are opened, and must exist before the link is.
    const OpenedDocuments opened;
    const QString address = u"https://ornek.test/a"_s;
    Fill(1, {u"Ayşe"_s});
    Click({1, 0});
    EXPECT_TRUE(ChooseAndEnter({1, 0}, u"Insert Co&mment..."_s, {u"İzinde"_s}));
    // The file address is refused with a message; only the web address is accepted.
    EXPECT_TRUE(ChooseAndEnter({1, 0}, u"&Hyperlink..."_s, {u"file:///bin/sh"_s, address}));
    EXPECT_TRUE(Choose(RowHeading(0), u"&Insert"_s));
    // The row inserted above moved the note from the second row to the third.
    EXPECT_EQ(cells.Notes(), (std::map<CellPosition, CellNote>{{{2, 0}, {u"İzinde"_s, address}}}));
    Click({2, 0});
    EXPECT_TRUE(Choose(Middle({2, 0}), u"&Open Hyperlink"_s));
    EXPECT_EQ(opened.targets, QStringList{address});
    EXPECT_TRUE(Choose(Middle({2, 0}), u"&Remove Hyperlink"_s));
    // Comment and link share one note, so removing the link must leave the comment.
    EXPECT_EQ(cells.Note({2, 0}), CellNote{u"İzinde"_s});
    EXPECT_TRUE(Choose(RowHeading(2), u"&Delete"_s));
    EXPECT_TRUE(cells.Notes().empty());
}

TEST_F(SpreadSheet, ProtectionIsRemovedOnlyWithPassword) {
    Fill(0, {u"1"_s});
    Click({0, 0});
    EXPECT_TRUE(ChooseAndEnter({0, 0}, u"&Protect Sheet..."_s, {u"giz"_s}));
    Type(u"2"_s);
    Press("Del");
    for (const QString& command : {u"&Insert"_s, u"&Delete"_s, u"Cu&t"_s, u"&Format Cells..."_s})
        EXPECT_FALSE(Choose(RowHeading(0), command)) << command.toStdString();
    EXPECT_EQ(Value({0, 0}), u"1"_s);
    // An empty password is refused and the dialog stays open for the right one.
    EXPECT_TRUE(ChooseAndEnter({0, 0}, u"Un&protect Sheet..."_s, {QString(), u"giz"_s}));
    EXPECT_TRUE(Choose(Middle({0, 0}), u"Clear Co&ntents"_s));
    EXPECT_TRUE(ChooseAndEnter({0, 0}, u"&Rename..."_s, {u"a/b"_s, u"Nisan"_s}));
    EXPECT_EQ(cells.Name(), u"Nisan"_s);
}

TEST_F(SpreadSheet, TabsSwitchAndRenameSheets) {
    TdxSpreadSheetTableView& second = control.AddSheet();
    Type(u"ilk"_s);
    auto& tabs = *control.Widget()->findChild<QTabBar*>();
    // The tab's rectangle is relative to the tab bar, but clicks are given relative to the
    // control. One step up is enough only while the bar lies directly in the control.
    const QPoint tab = tabs.mapToParent(tabs.tabRect(1).center());
    ClickAt(control, tab.x(), tab.y());
    EXPECT_EQ(&control.ActiveSheet(), &second);
    EXPECT_EQ(Value({0, 0}), u"ilk"_s) << "what was being typed stays on its sheet";
    EXPECT_EQ(second.Cells().Count(Axis::Rows), 0);

    DoubleClickAt(control, tab.x(), tab.y());
    // A tab bar reads & as the mark of an access key, so the sign must survive on the way to the
    // sheet's name.
    Type(u"Ar&Ge"_s);
    Press("Return");
    EXPECT_EQ(second.Cells().Name(), u"Ar&Ge"_s);
    Press("Ctrl+PgUp");
    EXPECT_EQ(tabs.currentIndex(), 0);
    // Sheet names that differ only in case count as equal.
    EXPECT_THROW(cells.SetName(u"AR&GE"_s), ESpreadSheetError);
}

TEST_F(SpreadSheet, FrozenHeadingsStayVisibleWhenScrolling) {
    constexpr int rows = 100'000;
    view.BeginUpdate();
    Fill(0, {u"Sicil No"_s, u"Ücreti"_s});
    for (int row = 1; row < rows; ++row) {
        cells.SetValue({row, 0}, QString::number(row));
        for (const int column : {1, 11, 12}) cells.SetNumber({row, column}, row * 1.25, u"#,##0.00"_s);
    }
    cells.ChangeStyle({{rows - 3, 0}, {rows - 1, 12}}, [](CellStyle& style) { style.font.size = 11; });
    // Keeps one row and one column in place.
    view.FreezePanes({1, 1});
    Click({2, 2});
    Press("Ctrl+End");
    const QPoint corner = Middle({0, 0});
    // After scrolling to the far end, the corner must still show A1, and a point there must lead
    // back to that cell.
    EXPECT_EQ(control.CellAt(corner.x(), corner.y()), (CellPosition{0, 0}));
    const QPoint end = control.CellRect({rows - 1, 12}).bottomRight();
    EXPECT_EQ(control.CellAt(end.x(), end.y()), (CellPosition{rows - 1, 12}));
    KeepPicture(form, "spread_sheet_frozen");

    for (int i = 0; i < 25; ++i) Press("Up");
    // Moving up 25 rows has to scroll the focused row to just below the frozen one, never
    // underneath it.
    EXPECT_EQ(control.CellRect(*view.FocusedCell()).top(), control.CellRect({0, 0}).bottom() + 1);
    Click({0, 12});
    EXPECT_EQ(view.FocusedCell(), (CellPosition{0, 12}));
    // The heading is already visible, so clicking it must not scroll the rows back to the top.
    EXPECT_TRUE(control.ClientRect().contains(control.CellRect({rows - 26, 12}))) << "a heading is clicked where it is";
}

TEST_F(SpreadSheet, RowHeightFollowsTextAndZoom) {
    const auto restyle = [&](CellPosition at, const Worksheet::StyleChange& change) {
        cells.ChangeStyle(CellArea::Of(at), change);
    };
    Fill(0, {u"Işıklar Gıda Sanayi A.Ş. Ücret Bordrosu"_s});
    restyle({0, 0}, [](CellStyle& style) { style.font = {.size = 16, .bold = true}; });
    // The second text is cut because its right neighbour is filled. The last one is aligned right
    // and runs left into the empty cell.
    Fill(1, {u"Gelir vergisi matrahı toplamı"_s,
             u"Yanı dolu olan yazı kesilir"_s,
             u"dolu"_s,
             {},
             u"Sola doğru taşan yazı"_s});
    restyle({1, 0}, [](CellStyle& style) { style.wordWrap = true, style.background = clYellow; });
    restyle({1, 4}, [](CellStyle& style) { style.horizontal = HorizontalAlignment::Right; });
    Fill(2, {u"=1/3"_s, u"123456789012345"_s, u"=1/0"_s, u"01.03.2024"_s, u"0"_s, u"=1=1"_s});
    cells.SetNumber({3, 0}, -1500, u"#,##0.00;[Red]-#,##0.00"_s);
    view.Select({{2, 0}, {3, 2}});
    const int usual = Worksheet::UsualSize(Axis::Rows);
    EXPECT_GT(control.CellRect({0, 0}).height(), usual);
    EXPECT_GT(control.CellRect({1, 0}).height(), 2 * usual);
    KeepPicture(form, "spread_sheet_cells");

    view.SetZoomFactor(150);
    // Zoom scales the shown height by 150 / 100.
    EXPECT_EQ(control.CellRect({2, 0}).height(), usual * 3 / 2);
    // The greater height of the first row is worked out from its font when shown; the stored size
    // still says that the row has its usual height.
    EXPECT_EQ(cells.Line(Axis::Rows, 0).size, SheetLine::UsualSize);
    Click({3, 0});
    Press("F2");
    KeepPicture(form, "spread_sheet_zoomed");
}
