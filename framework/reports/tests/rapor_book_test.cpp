/*
 * Exercises a report book, a spreadsheet behind an interface, through its cell, format, size,
 * sheet, mouse, clipboard and permission calls. The fixture places the book on a form that also
 * tells it the kind of a column, the number formats and whether editing is allowed. Some calls
 * count rows and columns from one and others from zero, so one cell can appear under two numbers.
 * Show must run before a test sends keys or mouse events.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QMouseEvent>
#include <QWidget>

#include "framework/reports/rapor_book_dev_x.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/form.h"
#include "platform/workbook/cell_text.h"
#include "tests/support/company_session.h"
#include "tests/support/user.h"

namespace {

// A report form whose second column contains amounts.
class TReportForm : public TForm, public IRaporBookOwner {
public:
    TReportForm() : TForm(nullptr) {}

    TZDSType GetZDSKolon(int column) override { return column == 2 ? zdstTutar : zdstNone; }
    QString GetNumberFormat(const QString&, TZDSType kind, int) override {
        return kind == zdstTutar ? u"#,###,0.00"_s : u"#,###,0"_s;
    }
    bool DuzeltmeHakki() override { return mayEdit; }

    bool mayEdit = true;
};

struct RaporBook : testing::Test {
    TZelvarSpreadSheet& Control() { return dynamic_cast<TZelvarSpreadSheet&>(*book.Control()); }
    Worksheet& Cells() { return Control().ActiveSheet().Cells(); }
    const CellStyle& Style(int row, int col) { return Cells().Style({row - 1, col - 1}); }
    void Fill(int rows, int cols) {
        for (int row = 1; row <= rows; ++row)
            for (int col = 1; col <= cols; ++col) book.SetTextRC(row, col, u"%1.%2"_s.arg(row).arg(col));
    }
    std::array<int, 4> Selection() {
        std::array<int, 4> corners;
        book.GetSelection(0, corners[0], corners[1], corners[2], corners[3]);
        return corners;
    }
    void Show() {
        form.Show();
        Control().SetFocus();
        Settle();
    }

    CompanySession<> company;
    TReportForm form;
    IRaporBook& book = *new TRaporBookDevX(&form);
};

}  // namespace

TEST_F(RaporBook, WrittenValuesAreFormattedAndRaiseEvents) {
    QStringList told;
    book.SetOnSetCellValue(
        [&](TObject*, int col, int row, const QString& value) { told += u"%1/%2 %3"_s.arg(col).arg(row).arg(value); });
    // Positions below one are raised to one, so this writes A1, and the event names column 1 and
    // row 1.
    book.SetTextRC(0, -4, u"x"_s);
    // Text beginning with an equals sign stays text through this call: it reads back unchanged,
    // and its number is 0.
    book.SetTextRC(1, 1, u"=00123"_s);
    book.SetNumberRC(3, 5, 7);
    book.SetNumberRC(3, 2, 1234.5);
    EXPECT_EQ(told, (QStringList{u"1/1 x"_s, u"1/1 =00123"_s, u"5/3 7"_s, u"2/3 1234,5"_s}));
    EXPECT_EQ(book.GetTextRC(0, 0), u"=00123"_s);
    EXPECT_EQ(ShownText(book.GetNumberRC(3, 2), Style(3, 2)), u"1.234,50"_s);
    EXPECT_EQ(book.GetFormatedTextRC(3, 2), u"1234,5"_s);
    EXPECT_EQ(book.GetNumberRC(1, 1), 0);
    EXPECT_EQ(book.GetLastColOfRow(3), 5);
    EXPECT_EQ(book.GetLastColOfRow(2), 1);
    EXPECT_EQ(std::pair(book.LastRow(), book.LastCol()), std::pair(3, 5));
    book.GetTextRC(9, 1);
    EXPECT_EQ(book.LastRow(), 9) << "to read a cell creates it";
    EXPECT_THROW(book.SetTextRC(book.MaxRow(), 1, u"x"_s), ESpreadSheetError);
    book.AddSheet();
    EXPECT_EQ(std::pair(book.LastRow(), book.GetLastColOfRow(3)), std::pair(0, 1));
}

TEST_F(RaporBook, FormulaPositionsCountFromZero) {
    book.SetNumberRC(2, 1, 10.5);
    book.SetNumberRC(3, 1, 4);
    // Writes A1, since this call counts from zero, whereas GetFormulaLocalRC and GetNumberRC below
    // read it as (1, 1). The local spelling has a semicolon and a decimal comma; 10.5 + 4 + 0.25
    // gives 14,75.
    book.SetFormulaLocalRC(0, 0, u"SUM(A2:A3;0,25)"_s);
    book.SetFormulaRC(0, 0, {});
    try {
        book.SetFormatedTextRC(0, 0, u"SUM(A2:"_s);
        ADD_FAILURE();
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), u"Invalid Formulas"_s);
    }
    EXPECT_EQ(book.GetFormulaRC(0, 0), u"=SUM(A2:A3,0.25)"_s);
    EXPECT_EQ(book.GetFormulaRC(1, 0), QString());
    EXPECT_EQ(book.GetFormulaLocalRC(1, 1), u"14,75"_s);
    book.SetNumberRC(3, 1, 5);
    EXPECT_EQ(book.GetNumberRC(1, 1), 15.75);
}

TEST_F(RaporBook, FormatsApplyOnlyToExistingSelectedCells) {
    // The book has no cells yet, so there is no format to read, and the bold set next must not
    // show up in cells written later.
    EXPECT_FALSE(book.GetCellFormat());
    book.SetFontBold(true);
    Fill(2, 2);
    // The selection runs far past the four filled cells, and formatting it must not create the
    // missing ones.
    book.SetSelection(2, 1, book.MaxRow(), 256);
    const auto format = TCellFormat::DefaultCellFormat();
    format->FontName = u"Courier"_s;
    format->AlignHorizontal = 4;
    format->PatternBG = clYellow;
    format->PatternStyle = 3;
    format->ProtectionHidden = true;
    book.SetCellFormat(*format);
    const CellStyle given = Style(2, 2);
    EXPECT_TRUE(given == (CellStyle{.font = {.charSet = 162},
                                    .horizontal = HorizontalAlignment::Right,
                                    .background = clYellow,
                                    .pattern = 3,
                                    .formulaHidden = true}));
    EXPECT_TRUE(Style(1, 1) == CellStyle());
    EXPECT_EQ(std::pair(book.LastRow(), book.LastCol()), std::pair(2, 2));
    book.SetCellFormat(*book.GetCellFormat());
    EXPECT_TRUE(Style(2, 2) == given);

    book.SetActiveCell(1, 1);
    book.SetFont(u"Tahoma"_s, 14, false, true, false, false, clNavy, true, true);
    book.SetSelection(1, 1, 1, 2);
    // Underline takes the rest of the font along: cell (1, 2) also gets size 14, italic and navy
    // from the first selected cell.
    book.SetFontUnderline(true);
    EXPECT_TRUE(Style(1, 2).font == (CellFont{.size = 14, .italic = true, .underline = true, .color = clNavy}));
    QString name;
    qint16 size = 0;
    bool bold, italic, underline, strikeout, outline, shadow;
    TColor color;
    book.GetFont(name, size, bold, italic, underline, strikeout, color, outline, shadow);
    EXPECT_EQ(std::tie(name, size, italic, underline, outline), std::tuple(u"Tahoma"_s, 14, true, true, false));

    book.SetColNumberFormat(1, u"0.000"_s);
    book.SetColNumberFormat(7, u"0.000"_s);
    book.SetFormulaRC(5, 1, u"1"_s);
    EXPECT_EQ(Style(6, 2).numberFormat + book.ColNumberFormat(1) + book.ColNumberFormat(7), u"0.0000.000"_s);
}

TEST_F(RaporBook, SelectionWithMissingCellsChangesNoOtherCells) {
    EXPECT_EQ(Selection(), (std::array{1, 1, 1, 1}));
    Fill(4, 2);
    book.InsertRow();
    book.SetAlignment(3, false, 1, 0);
    EXPECT_EQ(book.LastRow(), 4);
    // Corners may come in reverse and are put in order. The next selection starts at the last
    // filled cell, (4, 2), and is cut down to it.
    book.SetSelection(4, 2, 3, 1);
    EXPECT_EQ(Selection(), (std::array{2, 0, 3, 1}));
    book.SetSelection(4, 2, 7, 9);
    EXPECT_EQ(Selection(), (std::array{3, 1, 4, 2}));
    book.SetAlignment(3, false, 1, 0);
    EXPECT_EQ(std::pair(book.HAlign(), book.VAlign()), std::pair(3, 1));

    // Cell (4, 5) does not exist. GetSelection then reports the whole filled area, but formatting
    // must not spread to it, and a new row still goes in above row 4.
    book.SetSelection(4, 5, 4, 5);
    EXPECT_EQ(Selection(), (std::array{1, 1, 4, 2}));
    book.SetAlignment(4, false, 2, 0);
    EXPECT_TRUE(Style(2, 2) == CellStyle());
    book.InsertRow();
    EXPECT_EQ(book.GetTextRC(3, 1) + book.GetTextRC(4, 1) + book.GetTextRC(5, 1), u"3.14.1"_s);
}

TEST_F(RaporBook, WidthsAndHeightsApplyToExistingLines) {
    Fill(3, 2);
    book.SetTextRC(1, 4, u"Kümülatif Gelir Vergisi Matrahı"_s);
    book.SetNumberRC(2, 2, 5);
    book.SetNumberRC(3, 2, -123456789.25);
    // Applies to columns that have cells: the third has none and stays at 0, while this call and
    // the next set the other two.
    book.SetColWidth(1, book.MaxRow(), 50, false);
    book.SetColWidth(0, 60);
    const auto widths = [&] { return std::array{book.GetColWidth(0), book.GetColWidth(1), book.GetColWidth(2)}; };
    EXPECT_EQ(widths(), (std::array{60, 50, 0}));
    // Columns beyond the one named are measured as well: the long number widens the second, the
    // long heading the fourth.
    book.SetColWidthAuto(1, 1, 1, 1, false);
    EXPECT_LT(book.GetColWidth(0), 40);
    EXPECT_GT(book.GetColWidth(1), 90);
    EXPECT_EQ(book.GetColWidth(2), 12);
    EXPECT_GT(book.GetColWidth(3), 160);

    // 600 twips are 40 pixels at 96 dots per inch. Heights count rows from one and hiding counts
    // from zero, so 2 means the second row here and the third in the next call. Row 4 has no cells
    // and keeps the usual height.
    book.SetRowHeight(2, 9, 600, false);
    book.SetRowHidden(2, 9, true);
    book.SetColHidden(0, 0, true);
    EXPECT_EQ(Control().CellRect({1, 1}).height(), 40);
    EXPECT_EQ(Control().CellRect({2, 0}).size(), QSize(0, 0));
    EXPECT_EQ(Control().CellRect({3, 1}).height(), Control().CellRect({0, 1}).height());

    const auto before = widths();
    book.SetSelection(1, 2, 1, 3);
    book.InsertColumn();
    EXPECT_TRUE(Cells().Find({2, 2}));
    EXPECT_EQ(book.GetTextRC(1, 4), u"1.2"_s);
    // The call names one cell, yet the value that moved to (3, 4) goes as well. Widths stay, and
    // the selection afterwards spans all 3 rows and 6 columns.
    book.ClearRange(1, 1, 1, 1, 0);
    EXPECT_EQ(book.GetTextRC(3, 4), QString());
    EXPECT_EQ(book.GetColWidth(3), before[1]);
    EXPECT_EQ(Control().ActiveSheet().Selection(), (std::vector<CellArea>{{{0, 0}, {2, 5}}}));
}

TEST_F(RaporBook, SheetsAreAddedNamedAndSelected) {
    // Selecting sheet 3 creates the sheets up to it; 0 is ignored, and a lower count removes none.
    book.SetSheet(3);
    book.SetSheet(0);
    book.SetNumSheets(1);
    EXPECT_EQ(std::pair(book.NumSheets(), book.Sheet()), std::pair(3, 3));
    for (const int i : {0, 2}) EXPECT_TRUE(dynamic_cast<TZelvarSpreadSheetTableView*>(&Control().Sheet(i)));
    EXPECT_TRUE(Control().Sheet(2).IsUpdating() && !Control().Sheet(0).IsUpdating());
    book.SetSheetName(1, u"Sayfa4"_s);
    // SAYFA3 differs from an existing name only in case, the second name contains a slash, and the
    // third is empty. Each is dropped without an error, so sheet 2 stays Sayfa2.
    for (const QString& refused : {u"SAYFA3"_s, u"01/2024"_s, QString()}) book.SetSheetName(2, refused);
    book.SetSheetName(9, u"Yok"_s);
    book.AddSheet();
    EXPECT_EQ(book.GetSheetName(2) + book.GetSheetName(4), u"Sayfa2Sayfa5"_s);
    EXPECT_THROW(book.GetSheetName(5), EListError);
    book.SetSheetSelected(9, true);
    book.SetSheetSelected(4, false);
    EXPECT_TRUE(book.GetSheetSelected(3));
    EXPECT_THROW(book.SetSheet(book.MaxRow()), ESpreadSheetError);
    EXPECT_EQ(book.NumSheets(), 4);
}

TEST_F(RaporBook, MouseEventsReportTheCell) {
    Fill(5, 5);
    Show();
    std::vector<std::pair<int, int>> cells;
    book.SetOnRaporBookDblClick([&](TObject*, int row, int col) { cells.emplace_back(row, col); });
    const QPoint at = Control().CellRect({3, 1}).center();
    DoubleClickAt(Control(), at.x(), 5);
    DoubleClickAt(Control(), at.x(), at.y());
    Press("Esc");
    // TwipsToRC counts from zero: the cell that the double click reports as (4, 2) is (3, 1) here.
    book.SetOnMouseMoveEvent([&](TObject*, TShiftState, int x, int y) {
        auto& [row, col] = cells.emplace_back();
        book.TwipsToRC(x, y, row, col);
    });
    QWidget* const below = Control().Widget()->childAt(at);
    QMouseEvent move(QEvent::MouseMove, below->mapFrom(Control().Widget(), at), Control().ClientToScreen(at), {}, {},
                     {});
    QApplication::sendEvent(below, &move);
    EXPECT_EQ(cells, (std::vector<std::pair<int, int>>{{4, 2}, {3, 1}}));
    book.FreezePanel(true);
    EXPECT_EQ(Control().ActiveSheet().FrozenAt(), (CellPosition{3, 1}));
}

TEST_F(RaporBook, CopyAndCutNeedEditRight) {
    book.SetNumberRC(1, 2, 17002.125);
    book.SetTextRC(1, 1, u"Ay\uFEFFşe"_s);
    Show();
    book.SetSelection(1, 1, 1, 2);
    // Without the right, copying and cutting by call or key leave clipboard and cells alone;
    // pasting still works.
    form.mayEdit = false;
    Clipboard().SetAsText(u"dış\uFEFFarı"_s);
    book.EditCopy();
    book.EditCut();
    for (const char* keys : {"Ctrl+C", "Ctrl+Ins", "Ctrl+X", "Del"}) Press(keys);
    EXPECT_EQ(Clipboard().AsText(), u"dış\uFEFFarı"_s);
    EXPECT_EQ(book.GetNumberRC(1, 2), 17002.125);
    book.SetActiveCell(2, 1);
    book.EditPaste();
    EXPECT_EQ(book.GetTextRC(2, 1), u"dış\uFEFFarı"_s);

    form.mayEdit = true;
    book.SetSelection(1, 1, 1, 2);
    Press("Ctrl+C");
    // The text has the shown, rounded number and drops U+FEFF, but pasting it back into the book
    // brings the full 17002.125.
    EXPECT_EQ(Clipboard().AsText(), u"Ayşe\t17.002,13\r\n"_s);
    book.SetActiveCell(3, 1);
    book.EditPaste();
    EXPECT_EQ(book.GetNumberRC(3, 2), 17002.125);
    book.EditCut();
    EXPECT_EQ(Clipboard().AsText(), u"Ay\uFEFFşe\t17.002,13\r\n"_s);
}

TEST_F(RaporBook, SettingOnePermissionAppliesAllOfThem) {
    Show();
    Type(u"a"_s);
    Press("Return");
    // Setting one permission puts all of them into force. Until then typing was accepted; now
    // in-cell editing counts as not allowed, so b is lost.
    book.SetAllowFormulas(true);
    Type(u"b"_s);
    Press("Return");
    book.SetAllowInCellEditing(true);
    Type(u"c"_s);
    Press("Return");
    EXPECT_EQ(book.GetTextRC(1, 1) + book.GetTextRC(2, 1) + book.GetTextRC(3, 1), u"ac"_s);
    const auto& options = Control().OptionsBehavior;
    EXPECT_TRUE(options.Inserting && !options.Deleting && options.Protected);
    book.SetAllowDelete(true);
    book.SetAllowDesigner(true);
    EXPECT_TRUE(options.Deleting && !options.Protected);
}

TEST_F(RaporBook, BookWorksWithoutOwnerAndOutlivesItsControl) {
    auto alone = std::make_unique<TRaporBookDevX>();
    alone->SetNumberFormat(u"0.0"_s);
    // An empty format does not undo 0.0: the copied text is still rounded to 2,3, while the value
    // pasted later is 2.25.
    alone->SetNumberFormat({});
    alone->SetNumberRC(1, 1, 2.25);
    alone->SetActiveCell(1, 1);
    alone->EditCopy();
    // Becomes null when the control is destroyed, which shows that the book takes its control with
    // it.
    const QPointer<TWinControl> control = alone->Control();
    alone.reset();
    EXPECT_FALSE(control);
    EXPECT_EQ(Clipboard().AsText(), u"2,3\r\n"_s);
    book.SetActiveCell(1, 1);
    book.EditPaste();
    EXPECT_EQ(book.GetNumberRC(1, 1), 2.25);

    // Here the control goes first, through the form. The book can still be asked and reports 0
    // rows, but writing raises an exception.
    delete form.FindComponent(u"RaporBook");
    EXPECT_EQ(book.LastRow(), 0);
    EXPECT_THROW(book.SetTextRC(1, 1, u"x"_s), Exception);
}
