/*
 * Maps a report book that counts rows and columns from 1 onto a workbook that counts from 0.
 * Single cells go through PositionOf, which throws for a bad position, and ranges through AreaOf,
 * which clamps instead. Values are written by position, while most formats are read from the first
 * selected cell and written to the whole selection, so a selection has to be made first. The
 * default font is shared state: it fills new sheets and is also the unit in which column widths
 * are converted to pixels. Sheets that are created or loaded here all pass through PrepareSheet.
 */
#include "framework/reports/rapor_book_formula_one.h"

#include <cmath>

#include "framework/reports/spreadsheet_file.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "moc_rapor_book_formula_one.cpp"
#include "platform/printing/print_output.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/sheet_pages.h"
#include "platform/workbook/workbook_files.h"

namespace {

constexpr qsizetype MaxTextLength = 254;
// The starting value of maxCol_, and the least number of columns that a change to "all" columns
// covers.
constexpr int UsualMaxCol = 256;
constexpr int UnitsPerLetter = 256;
constexpr int TurkishCharSet = 162;
// Callers see this name, but a style stores the general format as an empty string.
constexpr QStringView GeneralFormat = u"General";

// Row 1, column 3 becomes {0, 2}. Zero and negative numbers all become -1, which fails the check
// below; the max also keeps INT_MIN from overflowing.
CellPosition PositionOf(int row, int col) {
    const CellPosition at{std::max(row, 0) - 1, std::max(col, 0) - 1};
    if (!at.IsOnSheet()) throw ESpreadSheetError(u"Sayfaya sığmıyor: satır ya da kolon sınırı aşıldı"_s);
    return at;
}

// Rows 2 to 5 and columns 3 to 4 become 1 to 4 and 2 to 3. Numbers below 1 count as 1 instead of
// raising an error.
CellArea AreaOf(int row1, int col1, int row2, int col2) {
    // The first number decides: if it is -1, the area runs to INT_MAX and the given last number is
    // ignored.
    const auto last = [](int first, int given) { return first == -1 ? INT_MAX : std::max(given, 1) - 1; };
    return ExtendFromClassicLimits(
        CellArea::Between({std::max(row1, 1) - 1, std::max(col1, 1) - 1}, {last(row1, row2), last(col1, col2)}));
}

}  // namespace

TRaporBookFormulaOne::TRaporBookFormulaOne(TComponent* owner) : TSheetRaporBook(owner) {
    maxRow_ = LineLimit(Axis::Rows);
    maxCol_ = UsualMaxCol;
    allows_ = {true, true, true, true, true};
    // Must be set before the sheet is formatted below, because the whole font is copied into the
    // style there.
    defaultFont_.charSet = TurkishCharSet;
    // Control(), Cells() and ActiveSheet() work on this control, so it has to be adopted before
    // the calls below.
    AdoptControl(std::make_unique<TF1Book_5>(owner));
    // In a right-to-left session the report reverses the columns of this book itself, so the control must not mirror
    // them again.
    Control()->SetBiDiMode(bdLeftToRight);
    Cells().Format(WholeSheet, [this](CellStyle& style) { style.font = defaultFont_; });
    PrepareSheet(ActiveSheet());
}

// A report writes cell by cell and never says when it is done. So the sheet stays in update mode, in which the window
// shows changes only a few times a second.
void TRaporBookFormulaOne::PrepareSheet(TdxSpreadSheetTableView& view) {
    view.Select(CellArea());
    view.BeginUpdate();
}

// Gives loaded sheets the same preparation as those from the constructor and SetNumSheets, but
// leaves their fonts as they were loaded.
void TRaporBookFormulaOne::HandleLoadedSheets() {
    for (int i = 0; i < NumSheets(); ++i) PrepareSheet(SpreadSheet().Sheet(i));
}

// Switching repainting off only stores the flag. Switching it on also shows the changes that have
// waited since the last refresh.
void TRaporBookFormulaOne::SetRepaint(bool repaints) {
    repaints_ = repaints;
    if (repaints) SpreadSheet().ShowChanges();
}

QString TRaporBookFormulaOne::GetTextRC(int row, int col) { return Cells().Value(PositionOf(row, col)).AsText(); }
double TRaporBookFormulaOne::GetNumberRC(int row, int col) {
    // A cell without a number gives 0, so a caller can't tell it from a cell that holds 0.
    return Cells().Value(PositionOf(row, col)).AsNumber().value_or(0);
}

QString TRaporBookFormulaOne::GetFormatedTextRC(int row, int col) {
    return ShownText(Cells().Value(PositionOf(row, col)), Cells().Style(PositionOf(row, col)));
}

void TRaporBookFormulaOne::SetTextRC(int row, int col, const QString& text) {
    // Worked out first, so a bad position throws before anything is written.
    const CellPosition at = PositionOf(row, col);
    Cells().SetValue(at, text.left(MaxTextLength));
    HandleWrittenText(at, text);
}

void TRaporBookFormulaOne::SetNumberRC(int row, int col, double number) {
    const CellPosition at = PositionOf(row, col);
    Cells().SetValue(at, number);
    HandleWrittenNumber(at, number);
}

QString TRaporBookFormulaOne::GetFormulaRC(int row, int col) {
    const SheetCell* const cell = Cells().Find(PositionOf(row, col));
    // A missing cell and a cell without a formula both give an empty string. The slice drops the
    // leading "=" and relies on the formula text having one.
    return cell && cell->Formula() ? cell->Formula()->Text(Notation::Standard).sliced(1) : QString();
}

void TRaporBookFormulaOne::SetFormulaRC(int row, int col, const QString& formula) {
    SetFormula(row, col, formula, Notation::Standard);
}
void TRaporBookFormulaOne::SetFormulaLocalRC(int row, int col, const QString& formula) {
    SetFormula(row, col, formula, Notation::Local);
}

// An empty formula clears the value and keeps the format. Otherwise the text is parsed before the
// cell is touched, so if Parse throws, the cell keeps its old content.
void TRaporBookFormulaOne::SetFormula(int row, int col, const QString& formula, Notation notation) {
    if (formula.isEmpty()) return Cells().ClearValues(CellArea::Of(PositionOf(row, col)));
    Cells().SetFormula(PositionOf(row, col), CellFormula::Parse(formula, notation, Cells().Book()));
}

QString TRaporBookFormulaOne::GetRowText(int row) const {
    QStringList texts;
    for (const SheetCell& cell : Cells().CellsOfRow(PositionOf(row, 1).row)) {
        // Fills the gap before this cell with empty texts, so that the index in the list equals
        // the column. With "a" in column 0 and "d" in column 3, the list grows from one to three
        // entries before "d" is added, which gives three tabs between them. This needs the cells
        // in column order.
        texts.resize(cell.column);
        texts += Cells().ValueOf(cell).AsText();
    }
    return texts.join(u'\t');
}

void TRaporBookFormulaOne::SetRowText(int row, const QString& text) {
    // Without this, cells to the right of the last new part would keep their old values. Only
    // values are cleared, so the row keeps its formats.
    Cells().ClearValues(CellArea::OfLines(Axis::Rows, PositionOf(row, 1).row, PositionOf(row, 1).row));
    int col = 0;
    // The column is raised before use, so the first part goes to column 1. If there are more parts
    // than columns, PositionOf throws after the earlier parts have been written.
    for (const QString& part : text.split(u'\t')) Cells().SetValue(PositionOf(row, ++col), part.left(MaxTextLength));
}

void TRaporBookFormulaOne::ClearRange(int row1, int col1, int row2, int col2, qint16 clearType) {
    Clear(AreaOf(row1, col1, row2, col2), clearType);
}

void TRaporBookFormulaOne::EditClear(int clearType) {
    for (const CellArea& area : ActiveSheet().Selection()) Clear(area, clearType);
}

// ClearValues removes only values and ClearFormats only formats; any other type removes both.
// Cleared formats return to the book's default font, not to that of an empty CellStyle.
void TRaporBookFormulaOne::Clear(const CellArea& area, int clearType) {
    if (clearType == ClearValues) return Cells().ClearValues(area);
    if (clearType != ClearFormats) Cells().Erase(area);
    Cells().Format(area, [this](CellStyle& style) { style = {.font = defaultFont_}; });
}

// In a mixed selection the getters therefore report the first cell of the first area only. Without
// a selection they use the default CellPosition.
const CellStyle& TRaporBookFormulaOne::FirstSelectedStyle() const {
    const std::vector<CellArea>& areas = ActiveSheet().Selection();
    return Cells().Style(areas.empty() ? CellPosition() : areas.front().first);
}

// The change runs for each area separately. If areas overlap, some cells get it twice, so a change
// should assign values and not build on the old ones.
void TRaporBookFormulaOne::ChangeSelectedCells(const std::function<void(CellStyle&)>& change) {
    for (const CellArea& area : ActiveSheet().Selection()) Cells().Format(area, change);
}

QString TRaporBookFormulaOne::NumberFormat() const {
    return FirstSelectedStyle().numberFormat.isEmpty() ? GeneralFormat.toString() : FirstSelectedStyle().numberFormat;
}

void TRaporBookFormulaOne::SetNumberFormat(const QString& code) {
    // General is turned into the empty string here, and NumberFormat turns it back.
    ChangeSelectedCells(
        [&](CellStyle& style) { style.numberFormat = SameName(code, GeneralFormat) ? QString() : code; });
}

std::unique_ptr<TCellFormat> TRaporBookFormulaOne::GetCellFormat() const {
    const CellStyle& style = FirstSelectedStyle();
    auto format = std::make_unique<TCellFormat>();
    format->AlignHorizontal = AlignmentCodeOf(style.horizontal);
    format->WordWrap = style.wordWrap;
    format->AlignVertical = AlignmentCodeOf(style.vertical);
    format->FontName = style.font.name;
    format->FontCharSet = style.font.charSet;
    format->FontSize = qint16(style.font.size);
    format->FontBold = style.font.bold;
    format->FontItalic = style.font.italic;
    format->FontUnderline = style.font.underline;
    format->FontStrikeout = style.font.strikeOut;
    format->FontColor = style.font.color;
    // A plain background with pattern 0 is reported as pattern 1. SetCellFormat drops both colours
    // when the pattern is 0, so the fill would otherwise be lost when this format is applied
    // again.
    format->PatternStyle = qint16(style.pattern == 0 && style.background != clNone ? 1 : style.pattern);
    const TColor foreground = style.pattern > 1 ? style.patternColor : style.Fill();
    // Callers get no clNone for the two pattern colours: a missing foreground is reported as
    // black, a missing background as white.
    format->PatternFG = foreground == clNone ? clBlack : foreground;
    format->PatternBG = style.background == clNone ? clWhite : style.background;
    format->ProtectionLocked = style.locked;
    format->ProtectionHidden = style.formulaHidden;
    return format;
}

void TRaporBookFormulaOne::SetCellFormat(const TCellFormat& format) {
    ChangeSelectedCells([&](CellStyle& style) {
        SetAlignmentByCode(style.horizontal, format.AlignHorizontal);
        SetAlignmentByCode(style.vertical, format.AlignVertical);
        style.wordWrap = format.WordWrap;
        // The values match the fields of CellFont by position, so their order matters. The list
        // replaces the whole font, which is why the cell's own character set is put back at the
        // end.
        style.font = {format.FontName,      format.FontSize,      format.FontBold,  format.FontItalic,
                      format.FontUnderline, format.FontStrikeout, format.FontColor, style.font.charSet};
        // Without a pattern a cell shows neither colour.
        style.pattern = format.PatternStyle;
        style.patternColor = format.PatternStyle > 0 ? format.PatternFG : clNone;
        style.background = format.PatternStyle > 0 ? format.PatternBG : clNone;
        style.locked = format.ProtectionLocked;
        style.formulaHidden = format.ProtectionHidden;
    });
}

void TRaporBookFormulaOne::ResetAllCellFormat() {
    // On an empty sheet the numbers 0 would be clamped to 1 by AreaOf, and the first cell would be
    // selected and formatted.
    if (LastCol() == 0) return;
    // SetCellFormat works on the selection, so the used cells are selected first and stay selected
    // afterwards.
    SetSelection(1, 1, LastRow(), LastCol());
    SetCellFormat(*TCellFormat::DefaultCellFormat());
}

void TRaporBookFormulaOne::GetAlignment(qint16& horizontal, bool& wordWrap, qint16& vertical,
                                        qint16& orientation) const {
    horizontal = qint16(HAlign());
    wordWrap = FirstSelectedStyle().wordWrap;
    vertical = qint16(VAlign());
    // The orientation isn't kept in the style: it reads as 0, and SetAlignment ignores the one it
    // is given.
    orientation = 0;
}

void TRaporBookFormulaOne::SetAlignment(int horizontal, bool wordWrap, qint16 vertical, qint16) {
    ChangeSelectedCells([&](CellStyle& style) {
        SetAlignmentByCode(style.horizontal, horizontal);
        SetAlignmentByCode(style.vertical, vertical);
        style.wordWrap = wordWrap;
    });
}

void TRaporBookFormulaOne::SetHAlign(int code) {
    ChangeSelectedCells([&](CellStyle& style) { SetAlignmentByCode(style.horizontal, code); });
}

void TRaporBookFormulaOne::SetBorder(qint16 outline, qint16 left, qint16 right, qint16 top, qint16 bottom, qint16 shade,
                                     TColor outlineColor, TColor leftColor, TColor rightColor, TColor topColor,
                                     TColor bottomColor) {
    constexpr int lightShade = 17;
    const auto draw = [this](const CellArea& area, CellSide side, int line, TColor color) {
        // A number outside the line styles, such as -1, leaves this side as it is, while 0 removes
        // its line.
        if (line < 0 || line > int(LineStyle::Hair)) return;
        Cells().Format(area, [&](CellStyle& style) {
            style.borders[side] = line == 0 ? CellBorder() : CellBorder{LineStyle(line), color};
        });
    };
    for (const CellArea& area : ActiveSheet().Selection()) {
        const auto [first, last] = area;
        // These four apply to each cell of the area, so they also draw the lines between its
        // cells.
        draw(area, LeftSide, left, leftColor);
        draw(area, RightSide, right, rightColor);
        draw(area, TopSide, top, topColor);
        draw(area, BottomSide, bottom, bottomColor);
        if (shade > 0) Cells().Format(area, [](CellStyle& style) { style.pattern = lightShade; });
        if (outline <= 0) continue;
        // The outline touches only the outermost cells and is drawn last, so it replaces the side
        // lines there. For rows 1 to 3 and columns 1 to 3, the left outline goes to column 1 of
        // those rows.
        draw({first, {last.row, first.column}}, LeftSide, outline, outlineColor);
        draw({{first.row, last.column}, last}, RightSide, outline, outlineColor);
        draw({first, {first.row, last.column}}, TopSide, outline, outlineColor);
        draw({{last.row, first.column}, last}, BottomSide, outline, outlineColor);
    }
}

bool TRaporBookFormulaOne::ShowZeroValues() const { return SpreadSheet().ShowZeroValues(); }
void TRaporBookFormulaOne::SetShowZeroValues(bool show) { SpreadSheet().SetShowZeroValues(show); }

void TRaporBookFormulaOne::GetFont(QString& name, qint16& size, bool& bold, bool& italic, bool& underline,
                                   bool& strikeout, TColor& color, bool& outline, bool& shadow) const {
    const CellFont& font = FirstSelectedStyle().font;
    name = font.name;
    size = qint16(font.size);
    bold = font.bold;
    italic = font.italic;
    underline = font.underline;
    strikeout = font.strikeOut;
    color = font.color;
    // The style has no such settings, and SetFont ignores them.
    outline = shadow = false;
}

void TRaporBookFormulaOne::SetFont(const QString& name, qint16 size, bool bold, bool italic, bool underline,
                                   bool strikeout, TColor color, bool, bool) {
    ChangeSelectedCells([&](CellStyle& style) {
        style.font = {name, size, bold, italic, underline, strikeout, color, style.font.charSet};
    });
}

void TRaporBookFormulaOne::SetFontCharSet(int charSet) { ChangeFont(&CellFont::charSet, charSet); }

template <class Value>
void TRaporBookFormulaOne::ChangeDefaultFont(Value CellFont::*field, const Value& value) {
    // The new value is stored before the loops run, because SetColumnWidth measures letters with
    // defaultFont_.
    const Value before = std::exchange(defaultFont_.*field, value);
    // Nothing is touched when the value stays the same.
    for (int i = 0; before != value && i < NumSheets(); ++i) {
        Worksheet& sheet = SpreadSheet().Sheet(i).Cells();
        sheet.Format(WholeSheet, [&](CellStyle& style) {
            // The comparison is by value: a cell that was explicitly given the old default changes
            // too.
            if (style.font.*field == before) style.font.*field = value;
        });
        // Widths are asked for in letters, so their pixels depend on the font. If a letter grows
        // from 7 to 8 pixels, a width of 2560 goes from 70 to 80 pixels and still reads as 2560.
        // Columns with a negative requestedSize have no width of their own and are skipped.
        for (int column = 0; column < sheet.StoredLineCount(Axis::Columns); ++column)
            if (const int width = sheet.Line(Axis::Columns, column).requestedSize; width >= 0)
                SetColumnWidth(sheet, column, width);
    }
}

void TRaporBookFormulaOne::SetDefaultFontName(const QString& name) { ChangeDefaultFont(&CellFont::name, name); }
// The type is spelled out because the int field and the qint16 argument would give the template
// two different types.
void TRaporBookFormulaOne::SetDefaultFontSize(qint16 size) { ChangeDefaultFont<int>(&CellFont::size, size); }
void TRaporBookFormulaOne::SetDefaultFontCharSet(int charSet) { ChangeDefaultFont(&CellFont::charSet, charSet); }

int TRaporBookFormulaOne::GetColWidth(int col) const {
    const int column = PositionOf(1, col).column;
    // The width asked for is returned unchanged, because pixels lose precision: with letters of 7
    // pixels, 2300 becomes 63 pixels, which would read back as 2304.
    if (const int asked = Cells().Line(Axis::Columns, column).requestedSize; asked >= 0) return asked;
    return int(std::lround(Cells().SizeOf(Axis::Columns, column) * UnitsPerLetter / LetterWidth(defaultFont_)));
}

void TRaporBookFormulaOne::SetColumnWidth(Worksheet& sheet, int column, int width) const {
    width = std::clamp(width, 0, int(UINT16_MAX));
    // Stores the pixels together with the width they came from, which GetColWidth and
    // ChangeDefaultFont read again.
    sheet.SetSize(Axis::Columns, column, int(std::lround(width * LetterWidth(defaultFont_) / UnitsPerLetter)), width);
}

void TRaporBookFormulaOne::SetColWidth(int col, int width) {
    SetColumnWidth(Cells(), PositionOf(1, col).column, width);
}

// For "all" lines (-1) returns only those in use, but at least the usual number of columns.
CellArea TRaporBookFormulaOne::LinesToChange(Axis axis, int first, int last) const {
    CellArea area = axis == Axis::Rows ? AreaOf(first, -1, last, -1) : AreaOf(-1, first, -1, last);
    const int used = std::max(Cells().StoredLineCount(axis), axis == Axis::Columns ? UsualMaxCol : 0);
    // Keeps the callers' loops from running to the limit of the sheet. With no stored rows the
    // last row becomes -1, and they do nothing.
    if (area.ReachesEnd(axis)) area.last[axis] = used - 1;
    // A last line before the first one means no lines. With -1 as the end, the callers' loops make
    // no pass.
    if (first != -1 && last < first) area.last[axis] = -1;
    return area;
}

void TRaporBookFormulaOne::SetColWidth(int col1, int col2, qint16 width, bool isDefault) {
    // The cast below reads the 16 bits as unsigned, so widths above 32767 survive the signed
    // parameter: -25536 stands for 40000.
    const auto [first, last] = LinesToChange(Axis::Columns, col1, col2);
    for (int column = first.column; column <= last.column; ++column)
        isDefault ? Cells().ResetSize(Axis::Columns, column) : SetColumnWidth(Cells(), column, quint16(width));
}

// A column without content in these rows keeps its width, unless `setsDefaults` asks for the default width.
void TRaporBookFormulaOne::SetColWidthAuto(int row1, int col1, int row2, int col2, bool setsDefaults) {
    const CellArea area = AreaOf(row1, col1, row2, col2);
    const std::vector<int> widths = NeededWidths(Cells(), area);
    const double letter = LetterWidth(defaultFont_);
    // The widths are indexed by sheet column, not from the start of the area. Columns past the end
    // of the list are left alone, even with setsDefaults.
    for (int column = area.first.column; column <= area.last.column && column < int(widths.size()); ++column) {
        // Rounding up keeps the content from being cut off: 50 pixels with letters of 7 pixels
        // give 1829, which converts back to 50 pixels.
        if (const int pixels = widths[size_t(column)]; pixels > 0)
            SetColumnWidth(Cells(), column, int(std::ceil(pixels * UnitsPerLetter / letter)));
        else if (setsDefaults)
            Cells().ResetSize(Axis::Columns, column);
    }
}

// Heights are rounded up to whole pixels. If a pixel has 15 twips, 200 twips become 14 pixels, not
// 13.
void TRaporBookFormulaOne::SetRowHeight(int row1, int row2, qint16 twips, bool isDefault) {
    const auto [first, last] = LinesToChange(Axis::Rows, row1, row2);
    for (int row = first.row; row <= last.row; ++row)
        isDefault ? Cells().ResetSize(Axis::Rows, row)
                  : Cells().SetSize(Axis::Rows, row, (twips + TwipsPerPixel - 1) / TwipsPerPixel);
}

// Measures nothing itself: it removes the heights set for these rows. The columns are ignored, and
// so is the 0, because isDefault is true.
void TRaporBookFormulaOne::SetRowHeightAuto(int row1, int, int row2, int, bool) { SetRowHeight(row1, row2, 0, true); }

void TRaporBookFormulaOne::Hide(Axis axis, int first, int last, bool hidden) {
    const CellArea lines = LinesToChange(axis, first, last);
    for (int line = lines.first[axis]; line <= lines.last[axis]; ++line) Cells().SetHidden(axis, line, hidden);
}

// Uses only the first selected area and inserts as many lines as it spans: with rows 3 to 5
// selected, three rows at index 2.
void TRaporBookFormulaOne::InsertLines(Axis axis) {
    if (ActiveSheet().Selection().empty()) return;
    CellArea area = ActiveSheet().Selection().front();
    // An area that runs to the end of the sheet would ask for as many new lines as the sheet can
    // hold, so only its used part counts.
    if (area.ReachesEnd(axis)) area = Cells().UsedPartOf(area);
    Cells().Insert(axis, area.first[axis], area.Count(axis));
}

void TRaporBookFormulaOne::ReverseColumns() { Cells().ReverseColumns(); }
// FrozenAt is the first cell that isn't frozen. Counted from 0, its row equals the number of
// frozen rows.
int TRaporBookFormulaOne::FixedRows() const { return Cells().FrozenAt.row; }
int TRaporBookFormulaOne::FixedCols() const { return Cells().FrozenAt.column; }

void TRaporBookFormulaOne::FreezeLines(Axis axis, int count) {
    // Starts from the present position, so that freezing rows keeps the frozen columns and the
    // other way round.
    CellPosition at = Cells().FrozenAt;
    // At least one line always stays unfrozen.
    at[axis] = std::clamp(count, 0, LineLimit(axis) - 1);
    ActiveSheet().FreezePanes(at);
}

void TRaporBookFormulaOne::SetNumSheets(int count) {
    // Checked before the loops, so a count that is refused leaves the sheets as they were.
    Workbook::RequireRoomFor(count);
    while (NumSheets() > std::max(count, 1)) SpreadSheet().RemoveLastSheet();
    while (NumSheets() < count) {
        auto& added = SpreadSheet().AddSheet<TZelvarSpreadSheetTableView>();
        added.Cells().Setup = Setup();
        // A new sheet doesn't know the book's default font, so it is set for all its cells, as in
        // the constructor.
        added.Cells().Format(WholeSheet, [this](CellStyle& style) { style.font = defaultFont_; });
        PrepareSheet(added);
    }
}

// Zero and negative numbers become -1, which is no sheet's index, so they can't select the first
// sheet by accident.
void TRaporBookFormulaOne::SetSheet(int sheet) { SpreadSheet().SetActiveSheetIndex(std::max(sheet, 0) - 1); }

void TRaporBookFormulaOne::SetSheetName(int sheet, const QString& name) {
    SpreadSheet().Sheet(std::max(sheet, 0) - 1).Cells().SetName(name);
}

void TRaporBookFormulaOne::SetSelection(int row1, int col1, int row2, int col2) {
    ActiveSheet().Select(AreaOf(row1, col1, row2, col2));
}

void TRaporBookFormulaOne::GetSelection(qint16 selection, int& row1, int& col1, int& row2, int& col2) const {
    const std::vector<CellArea>& areas = ActiveSheet().Selection();
    // Areas are numbered from 0 here. A negative number becomes a huge size_t, so it gets the
    // default area just like one that is too large.
    const CellArea area = size_t(selection) < areas.size() ? areas[size_t(selection)] : CellArea();
    row1 = area.first.row + 1;
    col1 = area.first.column + 1;
    row2 = area.last.row + 1;
    // For an area that reaches the last column, the caller gets a practical limit instead of the
    // sheet's real one. With maxCol_ at 256, that is 256 for 10 used columns and 300 for 300.
    col2 = area.ReachesEnd(Axis::Columns) ? std::max({maxCol_, col1, LastCol()}) : area.last.column + 1;
}

// Inside the selection only the active cell moves. Outside, the new active cell also becomes the selection.
void TRaporBookFormulaOne::SetActiveCell(int row, int col) {
    const CellPosition at = PositionOf(row, col);
    const std::vector<CellArea>& areas = ActiveSheet().Selection();
    const bool isInside = std::ranges::any_of(areas, [&](const CellArea& area) { return area.Contains(at); });
    // Both branches give a new vector, so Select doesn't receive a reference to the list it is
    // about to replace.
    ActiveSheet().Select(isInside ? areas : std::vector{CellArea::Of(at)}, at);
}

int TRaporBookFormulaOne::TopRow() const { return SpreadSheet().TopRow() + 1; }
// A row below 1 scrolls to the top and raises no error, unlike in the calls that go through
// PositionOf.
void TRaporBookFormulaOne::SetTopRow(int row) { SpreadSheet().SetTopRow(std::max(row, 1) - 1); }

void TRaporBookFormulaOne::TwipsToRC(int x, int y, int& row, int& col) const {
    // The fallback of -1 turns into the 0 that callers get for a point outside the cells.
    const CellPosition at = SpreadSheet().CellAt(x / TwipsPerPixel, y / TwipsPerPixel).value_or(CellPosition{-1, -1});
    row = at.row + 1;
    col = at.column + 1;
}

// A reference into the current sheet, so the print properties below take effect there directly and
// follow SetSheet.
PageSetup& TRaporBookFormulaOne::Setup() const { return Cells().Setup; }
QString TRaporBookFormulaOne::PrintHeader() const { return Setup().header; }
void TRaporBookFormulaOne::SetPrintHeader(const QString& codes) { Setup().header = codes; }
double TRaporBookFormulaOne::PrintRightMargin() const { return Setup().rightMargin; }
void TRaporBookFormulaOne::SetPrintRightMargin(double inches) { Setup().rightMargin = inches; }
double TRaporBookFormulaOne::PrintTopMargin() const { return Setup().topMargin; }
void TRaporBookFormulaOne::SetPrintTopMargin(double inches) { Setup().topMargin = inches; }
qint16 TRaporBookFormulaOne::PrintScale() const { return qint16(Setup().scale); }
void TRaporBookFormulaOne::SetPrintScale(qint16 percent) { Setup().scale = percent; }
void TRaporBookFormulaOne::AddRowPageBreak(int row) { Cells().RowBreaks.insert(PositionOf(row, 1).row); }
void TRaporBookFormulaOne::RemoveRowPageBreak(int row) { Cells().RowBreaks.erase(PositionOf(row, 1).row); }

int TRaporBookFormulaOne::NextRowPageBreak(int row) {
    // The set is ordered and counts from 0. With breaks at rows 11 and 21, stored as 10 and 20,
    // row 11 gives 11, row 12 gives 21 and row 22 gives 0. To move on, a caller must ask from the
    // row after the last answer, or it gets the same break again.
    const auto next = Cells().RowBreaks.lower_bound(std::max(row, 1) - 1);
    return next == Cells().RowBreaks.end() ? 0 : *next + 1;
}

// Only the type decides the format; the ending of the name plays no part. The returned name is the
// one written, which for a workbook comes from XlsxNameOf.
QString TRaporBookFormulaOne::Write(const QString& fileName, qint16 fileType) {
    switch (fileType) {
        case OwnFile: WriteOwnFormat(fileName); break;
        case TextFile: WriteSeparatedText(Cells(), fileName, u'\t', PrepareFileOptions()); break;
        case SpreadsheetFile:
            WriteSpreadsheetFile(Cells().Book(), XlsxNameOf(fileName), PrepareFileOptions());
            return XlsxNameOf(fileName);
        case HtmlFile: WriteHtml(Cells().Book(), fileName, OutputTitle(), PrepareFileOptions()); break;
        case PdfFile: WritePdf(*Pages(true), fileName); break;
        default: throw ESpreadSheetError(u"Rapor kaydedilmedi, bu türde dosya yazılamıyor: %1"_s.arg(fileType));
    }
    return fileName;
}
