/*
 * Fills and lays out a report in a spreadsheet control by turning row and column numbers into
 * zero-based positions and passing them to the active sheet. Text and numbers go to the sheet
 * first and then to a handler for written values, while formulas are parsed before they are
 * stored. Many steps skip lines or cells that don't exist, so several methods create cells before
 * they read, size or select them. The constructor leaves an update open on the active sheet, and
 * AddSheet moves it to the sheet it adds.
 */
#include "framework/reports/rapor_book_dev_x.h"

#include "framework/reports/zelvar_spread_sheet.h"
#include "moc_rapor_book_dev_x.cpp"

namespace {

// One less than the largest int, so adding 1 to it still fits.
constexpr int UsualMaxRow = 2'147'483'646;
constexpr int UsualMaxCol = 255;
constexpr qint16 UsualFontSize = 10;
constexpr int EmptyColumnWidth = 12;

// Clamps before subtracting, so 0 and all negative numbers give 0 and even the smallest int can't
// overflow. For example, 5 gives 4, and both 1 and 0 give 0.
int ToZeroBased(int number) { return std::max(number, 1) - 1; }

}  // namespace

// The control must be adopted first, because ResetDefaults walks through its sheets and the font
// setters write to its font. BeginUpdate comes last and has no matching EndUpdate here.
TRaporBookDevX::TRaporBookDevX(TComponent* owner) : TSheetRaporBook(owner), defaultFontSize_(UsualFontSize) {
    AdoptControl(std::make_unique<TZelvarSpreadSheet>(owner));
    ResetDefaults();
    SetDefaultFontName(u"Verdana"_s);
    SetFontSize(UsualFontSize);
    BeginUpdate();
}

void TRaporBookDevX::ResetDefaults() {
    maxRow_ = UsualMaxRow;
    maxCol_ = UsualMaxCol;
    numberFormat_ = u"#,###,0"_s;
    showZeroValues_ = false;
    setup_ = {.leftMargin = 0, .fitsToPages = true, .pagesWide = 0};
    headerLeft_ = headerCenter_ = headerRight_ = QString();
    for (int i = 0; i < NumSheets(); ++i) SpreadSheet().Sheet(i).Cells().RowBreaks.clear();
}

void TRaporBookDevX::BeginUpdate() { ActiveSheet().BeginUpdate(); }
void TRaporBookDevX::EndUpdate() { ActiveSheet().EndUpdate(); }

CellPosition TRaporBookDevX::GetSpreadSheetCell(int row, int col) const {
    // The method is const, yet it changes the sheet: even a getter such as GetTextRC leaves a cell
    // behind.
    Cells().Create({row, col});
    return {row, col};
}

CellPosition TRaporBookDevX::GetCellAtOneBased(int row, int col) const {
    return GetSpreadSheetCell(ToZeroBased(row), ToZeroBased(col));
}

QString TRaporBookDevX::GetTextRC(int row, int col) { return Cells().Value(GetCellAtOneBased(row, col)).AsText(); }
double TRaporBookDevX::GetNumberRC(int row, int col) {
    return Cells().Value(GetCellAtOneBased(row, col)).AsNumber().value_or(0);
}

void TRaporBookDevX::SetTextRC(int row, int col, const QString& text) {
    const CellPosition at{ToZeroBased(row), ToZeroBased(col)};
    Cells().SetValue(at, text);
    HandleWrittenText(at, text);
}

void TRaporBookDevX::SetNumberRC(int row, int col, double number) {
    const CellPosition at{ToZeroBased(row), ToZeroBased(col)};
    // Counts from 1 again, but after the clamping: a `col` of 0 is written to position 0 and
    // reported to the form as column 1.
    const int column = at.column + 1;
    auto* const form = dynamic_cast<IRaporBookOwner*>(Owner());
    // The form may change the book's NumberFormat during this call, so it gets a copy.
    const QString code =
        form ? form->GetNumberFormat(NumberFormat(), form->GetZDSKolon(column), column) : numberFormat_;
    Cells().SetNumber(at, number, code);
    HandleWrittenNumber(at, number);
}

QString TRaporBookDevX::GetFormulaRC(int row, int col) {
    // Find needs no null check here, because GetSpreadSheetCell has just created the cell if it
    // was missing. A cell without a formula gives an empty string.
    const CellFormula* const formula = Cells().Find(GetSpreadSheetCell(row, col))->Formula();
    return formula ? formula->Text(Notation::Standard) : QString();
}

void TRaporBookDevX::SetFormulaRC(int row, int col, const QString& formula) {
    SetFormula(row, col, formula, Notation::Standard);
}

void TRaporBookDevX::SetFormulaLocalRC(int row, int col, const QString& formula) {
    SetFormula(row, col, formula, Notation::Local);
}

void TRaporBookDevX::SetFormula(int row, int col, const QString& formula, Notation notation) {
    // An empty formula leaves the cell as it is and doesn't even create it. With an invalid one,
    // the cell has already been created when the exception is thrown.
    if (formula.isEmpty()) return;
    try {
        const CellPosition at = GetSpreadSheetCell(row, col);
        Cells().SetFormula(at, CellFormula::Parse(formula, notation, Cells().Book()));
    } catch (const EInvalidFormula&) {
        throw Exception(u"Invalid Formulas"_s);
    }
}

void TRaporBookDevX::ClearRange(int, int, int, int, qint16) {
    // The arguments are ignored. The used area becomes the selection, which both following steps
    // rely on, and it stays selected afterwards.
    SetSelection(1, 1, LastRow(), LastCol());
    Cells().ClearValues(ActiveSheet().Selection().front());
    ChangeSelectedCells([](CellStyle& style) { style = {}; });
}

// `last` may be as high as the book's MaxRow, far beyond the existing lines.
void TRaporBookDevX::ForEachExistingLine(Axis axis, qint64 first, qint64 last, const std::function<void(int)>& change) {
    // Counting in 64 bits lets callers pass `first` and `last` without overflow. The test against
    // LineCount ends the loop at the existing lines and keeps the casts to int in range.
    for (qint64 line = std::max<qint64>(first, 0); line <= last && line < LineCount(axis); ++line)
        if (Cells().Line(axis, int(line)).exists) change(int(line));
}

int TRaporBookDevX::GetColWidth(int col) const {
    return Cells().Line(Axis::Columns, col).exists ? Cells().SizeOf(Axis::Columns, col) : 0;
}

void TRaporBookDevX::SetColWidth(int col, int width) {
    if (Cells().Line(Axis::Columns, col).exists) Cells().SetSize(Axis::Columns, col, width);
}

void TRaporBookDevX::SetColWidth(int col1, int col2, qint16 width, bool) {
    ForEachExistingLine(Axis::Columns, col1 - 1LL, col2 - 1LL, [&](int col) { SetColWidth(col, width); });
}

void TRaporBookDevX::SetColWidthAuto(int, int, int, int, bool) {
    if (LastCol() == 0) return;
    const std::vector<int> widths = NeededWidths(Cells());
    for (int col = 0; col < int(widths.size()); ++col) {
        // SetColWidth skips a column that doesn't exist, so a cell in the top row is created
        // first.
        if (!Cells().Line(Axis::Columns, col).exists) GetSpreadSheetCell(0, col);
        SetColWidth(col, widths[size_t(col)] > 0 ? widths[size_t(col)] : EmptyColumnWidth);
    }
}

void TRaporBookDevX::SetRowHeight(int row1, int row2, qint16 twips, bool) {
    // Rounds up, so that a height of one twip more than a whole number of pixels gets a further
    // pixel.
    const int pixels = (twips + TwipsPerPixel - 1) / TwipsPerPixel;
    ForEachExistingLine(Axis::Rows, row1 - 1LL, row2 - 1LL, [&](int row) { Cells().SetSize(Axis::Rows, row, pixels); });
}

void TRaporBookDevX::SetRowHidden(int row1, int row2, bool hidden) {
    ForEachExistingLine(Axis::Rows, row1, row2, [&](int row) { Cells().SetHidden(Axis::Rows, row, hidden); });
}

void TRaporBookDevX::SetColHidden(int col1, int col2, bool hidden) {
    ForEachExistingLine(Axis::Columns, col1, col2, [&](int col) { Cells().SetHidden(Axis::Columns, col, hidden); });
}

// Also creates the cells of the new lines, because only existing cells can be formatted.
void TRaporBookDevX::InsertLines(Axis axis) {
    if (ActiveSheet().Selection().empty()) return;
    CellArea area = ActiveSheet().Selection().front();
    // A selection that runs to the end of the sheet is cut to its used part, which limits both the
    // number of inserted lines and the loop below.
    if (area.ReachesEnd(axis)) area = Cells().UsedPartOf(area);
    // The new lines take the positions of the selected ones. With rows 2 to 4 selected, three rows
    // are inserted at 2, and the loop then fills rows 2 to 4 with cells.
    Cells().Insert(axis, area.first[axis], area.Count(axis));
    const Axis across = OtherAxis(axis);
    const int length = LineCount(across);
    CellPosition at;
    for (at[axis] = area.first[axis]; at[axis] <= area.last[axis]; ++at[axis])
        for (at[across] = 0; at[across] < length; ++at[across]) Cells().Create(at);
}

void TRaporBookDevX::FreezePanel(bool freeze) {
    // Without a focused cell, freezing does nothing. With `freeze` false, a default position is
    // passed on instead, so FreezePanes is called in that case whatever the focus.
    const std::optional<CellPosition> at = freeze ? ActiveSheet().FocusedCell() : CellPosition();
    if (at) ActiveSheet().FreezePanes(*at);
}

void TRaporBookDevX::SetSheet(int sheet) {
    if (sheet <= 0) return;
    // Comes before the loop, so if it throws, no sheet has been added yet.
    Workbook::RequireRoomFor(sheet);
    while (NumSheets() < sheet) AddSheet();
    SpreadSheet().SetActiveSheetIndex(sheet - 1);
}

void TRaporBookDevX::AddSheet() {
    SpreadSheet().AddSheet<TZelvarSpreadSheetTableView>();
    // EndUpdate and BeginUpdate act on the active sheet, so the old sheet's update must end before
    // the switch and the new one's begin after it.
    EndUpdate();
    SpreadSheet().SetActiveSheetIndex(NumSheets() - 1);
    BeginUpdate();
}

void TRaporBookDevX::SetSheetName(int sheet, const QString& name) {
    try {
        if (sheet > 0) SpreadSheet().Sheet(sheet - 1).Cells().SetName(name);
    } catch (const Exception&) {
        // An invalid sheet name must not stop the report.
    }
}

void TRaporBookDevX::SetSelection(int row1, int col1, int row2, int col2) {
    ActiveSheet().Select(
        CellArea::Between({ToZeroBased(row1), ToZeroBased(col1)}, {ToZeroBased(row2), ToZeroBased(col2)}));
}

void TRaporBookDevX::GetSelection(qint16, int& row1, int& col1, int& row2, int& col2) const {
    row1 = col1 = row2 = col2 = 1;
    if (ActiveSheet().Selection().empty()) return;
    const auto [first, last] = ActiveSheet().Selection().front();
    if (Cells().Find(first)) std::tie(row1, col1) = std::pair(first.row, first.column);
    // The last row is looked up in the first column, and the last column in the first row; the
    // corner cell itself isn't tested. If rows 2 to 9 are selected, row 9 has no cell there and
    // LastRow() is 5, `row2` becomes 5.
    row2 = Cells().Find({last.row, first.column}) ? last.row : LastRow();
    col2 = Cells().Find({first.row, last.column}) ? last.column : LastCol();
}

void TRaporBookDevX::SetActiveCell(int row, int col) {
    activeCell_ = GetSpreadSheetCell(std::max(row, 0) - 1, std::max(col, 0) - 1);
    // The sheet is kept along with the position, so that GetFont still reads this cell after
    // another sheet has become active.
    activeCellSheet_ = &ActiveSheet();
    ActiveSheet().Select(CellArea::Of(activeCell_));
}

void TRaporBookDevX::TwipsToRC(int x, int y, int& row, int& col) const {
    const CellPosition at = SpreadSheet().CellAt(x, y).value_or(CellPosition{-1, -1});
    row = at.row;
    col = at.column;
}
