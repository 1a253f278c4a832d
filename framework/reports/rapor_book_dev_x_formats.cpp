// How the cells of a report book look.

#include "framework/reports/rapor_book_dev_x.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "platform/controls/font.h"

void TRaporBookDevX::ChangeSelectedCells(const std::function<void(CellStyle&)>& change) {
    // Covers all selected areas, whereas SetAlignment and GetCellFormat use only the first.
    // Without a selection nothing happens.
    for (const CellArea& area : ActiveSheet().Selection()) Cells().ChangeStyle(area, change);
}

void TRaporBookDevX::SetNumberFormat(const QString& code) {
    // An empty code keeps the current format. A new one is used by later SetNumberRC calls; cells
    // that are already written aren't changed here.
    if (!code.isEmpty()) numberFormat_ = code;
}

QString TRaporBookDevX::ColNumberFormat(int col) const {
    if (!Cells().Line(Axis::Columns, col).exists) return {};
    // Reads the style recorded for the blank at the very bottom of the column, not that of a cell
    // further up. SetColNumberFormat formats the column as a whole line, so its code can be read
    // back here.
    return Cells().Book().Styles()[Cells().Blanks().At({WholeSheet.last.row, col})].numberFormat;
}

void TRaporBookDevX::SetColNumberFormat(int col, const QString& code) {
    // A missing column is skipped without an error. Unlike in SetNumberFormat, an empty code is
    // written too.
    if (Cells().Line(Axis::Columns, col).exists)
        Cells().Format(CellArea::OfLines(Axis::Columns, col, col),
                       [&](CellStyle& style) { style.numberFormat = code; });
}

// Returns all properties that SetCellFormat always writes, so that passing the result back changes nothing.
std::unique_ptr<TCellFormat> TRaporBookDevX::GetCellFormat() const {
    // Null means that nothing is selected, and ChangeFormat relies on it to stop. A selection
    // whose first cell is missing gives the default format instead.
    if (ActiveSheet().Selection().empty()) return nullptr;
    const SheetCell* const cell = Cells().Find(ActiveSheet().Selection().front().first);
    if (!cell) return TCellFormat::DefaultCellFormat();
    const CellStyle& style = Cells().StyleOf(*cell);
    auto format = std::make_unique<TCellFormat>();
    format->WordWrap = style.wordWrap;
    format->FontName = style.font.name;
    format->FontSize = qint16(style.font.size);
    format->FontBold = style.font.bold;
    format->FontItalic = style.font.italic;
    format->FontUnderline = style.font.underline;
    format->FontStrikeout = style.font.strikeOut;
    format->FontColor = style.font.color;
    format->FontCharSet = style.font.charSet;
    format->PatternStyle = qint16(style.pattern);
    format->ProtectionHidden = style.formulaHidden;
    return format;
}

void TRaporBookDevX::SetCellFormat(const TCellFormat& format) {
    ChangeSelectedCells([&](CellStyle& style) {
        style.wordWrap = format.WordWrap;
        // The first value is the cell's own font name, so `format.FontName` is ignored and cells
        // with different fonts keep them. All other font properties are overwritten.
        style.font = {style.font.name,      format.FontSize,      format.FontBold,  format.FontItalic,
                      format.FontUnderline, format.FontStrikeout, format.FontColor, format.FontCharSet};
        // A colour of 0 means that the cell keeps its own, so 0 itself can't be set as a pattern
        // colour here.
        if (format.PatternBG != 0) style.background = format.PatternBG;
        if (format.PatternFG != 0) style.patternColor = format.PatternFG;
        style.pattern = format.PatternStyle;
        style.formulaHidden = format.ProtectionHidden;
        SetAlignmentByCode(style.horizontal, format.AlignHorizontal);
        SetAlignmentByCode(style.vertical, format.AlignVertical);
    });
}

// Returns the alignment of the last cell in the first selected area. If that has no cell, the arguments stay unchanged.
void TRaporBookDevX::GetAlignment(qint16& horizontal, bool&, qint16& vertical, qint16&) const {
    if (ActiveSheet().Selection().empty()) return;
    const Worksheet& cells = Cells();
    cells.ForEachCell(ActiveSheet().Selection().front(), [&](CellPosition, const SheetCell& cell) {
        horizontal = AlignmentCodeOf(cells.StyleOf(cell).horizontal);
        vertical = AlignmentCodeOf(cells.StyleOf(cell).vertical);
    });
}

void TRaporBookDevX::SetAlignment(int horizontal, bool, qint16 vertical, qint16) {
    if (ActiveSheet().Selection().empty()) return;
    // Changes only the first selected area, the same one that GetAlignment reads.
    Cells().ChangeStyle(ActiveSheet().Selection().front(), [&](CellStyle& style) {
        SetAlignmentByCode(style.horizontal, horizontal);
        SetAlignmentByCode(style.vertical, vertical);
    });
}

std::pair<qint16, qint16> TRaporBookDevX::Alignments() const {
    // GetAlignment leaves its arguments unchanged when there is no selection or no cell in it, so
    // they start with the codes of a default style. The other two variables only fill its
    // parameter list.
    std::pair codes(AlignmentCodeOf(CellStyle().horizontal), AlignmentCodeOf(CellStyle().vertical));
    bool wordWrap = false;
    qint16 orientation = 0;
    GetAlignment(codes.first, wordWrap, codes.second, orientation);
    return codes;
}

void TRaporBookDevX::SetShowZeroValues(bool show) {
    showZeroValues_ = show;
    SpreadSheet().SetShowZeroValues(show);
}

void TRaporBookDevX::GetFont(QString& name, qint16& size, bool& bold, bool& italic, bool& underline, bool& strikeout,
                             TColor& color, bool& outline, bool& shadow) const {
    const CellFont font =
        activeCellSheet_ ? activeCellSheet_->Cells().Style(activeCell_).font : CellFont{.name = {}, .size = 0};
    name = font.name;
    size = qint16(font.size);
    bold = font.bold;
    italic = font.italic;
    underline = font.underline;
    strikeout = font.strikeOut;
    color = font.color;
    outline = shadow = false;
}

void TRaporBookDevX::SetFont(const QString& name, qint16 size, bool bold, bool italic, bool underline, bool strikeout,
                             TColor color, bool, bool) {
    ChangeSelectedCells([&](CellStyle& style) {
        // Unlike SetCellFormat, this also replaces the font's name. Only the character set of each
        // cell is kept, and the control's own font isn't touched.
        style.font = {name, size, bold, italic, underline, strikeout, color, style.font.charSet};
    });
}

// Changes one property of the selected cells. They also get the rest of the first cell's format.
template <class Value>
void TRaporBookDevX::ChangeFormat(Value TCellFormat::*field, Value value) {
    // If the first cell is bold with size 10 and the second italic with size 14, underlining both
    // makes both bold, underlined and size 10, without italics. The second cell keeps only what
    // SetCellFormat spares, such as its font name.
    const std::unique_ptr<TCellFormat> format = GetCellFormat();
    if (!format) return;
    format.get()->*field = value;
    SetCellFormat(*format);
}

// These getters ask the control, so they don't tell how the selected cells look; GetCellFormat
// does that for the first one.
QString TRaporBookDevX::FontName() const { return SpreadSheet().Font()->Name(); }
qint16 TRaporBookDevX::FontSize() const { return qint16(SpreadSheet().Font()->Size()); }
bool TRaporBookDevX::FontBold() const { return SpreadSheet().Font()->Bold(); }
bool TRaporBookDevX::FontItalic() const { return SpreadSheet().Font()->Italic(); }
bool TRaporBookDevX::FontUnderline() const { return SpreadSheet().Font()->Underline(); }
bool TRaporBookDevX::FontStrikeout() const { return SpreadSheet().Font()->StrikeOut(); }
TColor TRaporBookDevX::FontColor() const { return SpreadSheet().Font()->Color(); }

void TRaporBookDevX::SetFontName(const QString& name) { SpreadSheet().Font()->SetName(name); }
void TRaporBookDevX::SetFontSize(qint16 size) { SpreadSheet().Font()->SetSize(size); }

void TRaporBookDevX::SetDefaultFontName(const QString& name) {
    defaultFontName_ = name;
    // Applies the name to the control at once, whereas SetDefaultFontSize only stores its value.
    SetFontName(name);
}

void TRaporBookDevX::SetFontBold(bool on) {
    // The control's font is set separately from the cells, so FontBold reports the new value even
    // when nothing is selected and ChangeFormat does nothing. The setters below work the same way.
    SpreadSheet().Font()->SetBold(on);
    ChangeFormat(&TCellFormat::FontBold, on);
}

void TRaporBookDevX::SetFontItalic(bool on) {
    SpreadSheet().Font()->SetItalic(on);
    ChangeFormat(&TCellFormat::FontItalic, on);
}

void TRaporBookDevX::SetFontUnderline(bool on) {
    SpreadSheet().Font()->SetUnderline(on);
    ChangeFormat(&TCellFormat::FontUnderline, on);
}

void TRaporBookDevX::SetFontStrikeout(bool on) {
    SpreadSheet().Font()->SetStrikeOut(on);
    ChangeFormat(&TCellFormat::FontStrikeout, on);
}

void TRaporBookDevX::SetFontColor(TColor color) {
    SpreadSheet().Font()->SetColor(color);
    // SetCellFormat writes the font colour without testing for 0, so 0 takes effect here, unlike
    // with the pattern colours.
    ChangeFormat(&TCellFormat::FontColor, color);
}
