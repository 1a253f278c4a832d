/*
 * Paints the cells of a string grid in a classic or a themed look. DrawCell is the entry point: it
 * gathers the facts about a cell in a PaintedCell, localizes the text, then paints background,
 * font and text in that order. The event handlers run after the text, so they can paint over it.
 * Drawing can also change the column's width, since the text is measured here. The colour setters
 * just store a value and ask for a repaint.
 */
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/str_grid.h"
#include "platform/controls/canvas.h"
#include "platform/controls/font.h"
#include "platform/controls/look.h"
#include "platform/runtime/date_time.h"

namespace {

constexpr int LanguageWithOwnLetters = 4;  // fonts of columns may lack its letters

bool IsSessionRightToLeft() { return ThreadSession && ThreadSession->RightToLeft(); }

QString ToLocalDigits(QString text) {
    // Needs a session. LocalizeCellText ensures that, because IsSessionRightToLeft is false
    // without one.
    const char16_t zero = ThreadSession->ZelvarCulture() == ncIran ? u'۰' : u'٠';
    for (QChar& c : text)
        if (c >= u'0' && c <= u'9') c = QChar(char16_t(zero + c.unicode() - u'0'));
    return text;
}

// Cells hold dates as the database does; this shows them in the country's calendar, and digits in its script.
QString LocalizeCellText(QString text) {
    // The calendar comes before the digits, because ParseDate and the conversion should see the
    // digits as stored.
    if (ThreadSession && ThreadSession->ZelvarCulture() == ncIran && ParseDate(text))
        text = LocalizationConvert::StrDateToStrFarsi(text);
    return IsSessionRightToLeft() ? ToLocalDigits(text) : text;
}

TCanvas::TTextFormat SideOf(TControl::TAlignment alignment) {
    if (alignment == TControl::taCenter) return TCanvas::tfCenter;
    return alignment == TControl::taRightJustify ? TCanvas::tfRight : TCanvas::tfLeft;
}

}  // namespace

void TStrGrid::SetDrawCellEnter(bool enter) {
    drawCellEnter_ = enter;
    // Turning the drawing off asks for no repaint, so cells already painted stay until the next
    // one.
    if (enter) Invalidate();
}

void TStrGrid::SetSelectedRowColor(TColor color) {
    selectedRowColor_ = color;
    Invalidate();
}
void TStrGrid::SetOddRowColor(TColor color) {
    oddRowColor_ = color;
    Invalidate();
}
void TStrGrid::SetTitleBrushColor(TColor color) {
    titleBrushColor_ = color;
    Invalidate();
}

// Ignores the given cells and repaints the whole grid.
void TStrGrid::ZelDrawCell(int, int, int, int) { Invalidate(); }

void TStrGrid::DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) {
    if (!CustomAlignedTitle) TCustomGrid::DrawCell(canvas, col, row, place, state);
    if (!drawCellEnter_) return;
    // Fixed cells don't count as marked. The test for an empty set spares building a row key per
    // cell when nothing is marked.
    const bool isMarked = !(state & gdFixed) && !markedRows_.empty() && markedRows_.contains(RowKey(row));
    const PaintedCell cell{ColumnAt(col), col, row, place, state, isMarked};
    const QString text = LocalizeCellText(Cells(col, row));
    IsThemed() ? PaintThemedBackground(canvas, cell) : PaintClassicBackground(canvas, cell);
    // Must precede PaintText and AdjustColumnWidth, which both measure with the canvas's font.
    ChooseFont(*canvas.Font(), cell);
    // A cell of an invisible column still gets its background.
    if (!cell.column || cell.column->ColVisible()) PaintText(canvas, cell, text);
    // A font changed by this handler comes too late for the text above but counts in the width
    // measured next.
    OnChangeCanvas(canvas, col, row);
    AdjustColumnWidth(canvas, cell.column, col, text);
    OnChangeCanvasRect(canvas, place, col, row);
}

// The current cell gets a frame, not a colour of its own.
void TStrGrid::PaintClassicBackground(TCanvas& canvas, const PaintedCell& cell) const {
    // Fixed cells are tested first, so title row 0 keeps the title colour although 0 is even.
    // oddRowColor_ goes to even indexes: with one title row, index 2 is the second data row.
    canvas.Brush()->Color = cell.state & gdFixed ? titleBrushColor_
                            : cell.row % 2 == 0  ? oddRowColor_
                            : cell.column        ? cell.column->Color()
                                                 : Color();
    canvas.FillRect(cell.place);
    if (cell.state & gdFocused) canvas.DrawFocusRect(cell.place);
}

void TStrGrid::PaintThemedBackground(TCanvas& canvas, const PaintedCell& cell) const {
    const TColor plain = cell.column ? cell.column->Color() : Color();
    // A reference into the canvas, so the branches below set the brush for the final FillRect. The
    // gradient branches return early and leave the brush alone. The order of the tests is the
    // priority: focus beats the current row, which beats a mark, which beats the stripes.
    TColor& brush = canvas.Brush()->Color;
    if (cell.state & gdFixed) {
        const bool pointsAtCurrent = Focused() && (cell.row == Row() || cell.col == Col());
        brush = pointsAtCurrent ? clBtnShadow : clBtnFace;
    } else if (cell.state & gdFocused) {
        brush = clHighlight;
    } else if (FixedCols() > 0 && Cells(0, cell.row) == CurrentRowSign()) {
        brush = RgbToColor(Look::CurrentRow);
    } else if (cell.isMarked) {
        brush = clInfoBk;
    } else if (cell.row % 2 == 0 && (!cell.column || cell.column->DrawOddColor)) {
        return canvas.GradientRect(cell.place, clBtnFace, clWindow, true);
    } else if (cell.column && cell.column->DrawGradient) {
        return canvas.GradientRect(cell.place, plain, clWindow, false);
    } else {
        brush = plain;
    }
    canvas.FillRect(cell.place);
}

void TStrGrid::ChooseFont(TFont& font, const PaintedCell& cell) const {
    font.Assign(Font());
    if (cell.state & gdFixed) return font.SetColor(IsThemed() ? clBtnText : TitleFontColor);
    if (cell.column) {
        // Has to happen before the Assign below, which copies the column's font to the canvas.
        cell.column->Font()->InheritFrom(Font()->Drawn());
        font.Assign(cell.column->Font());
        const bool hasOwnLetters = ThreadSession && ThreadSession->Zelvar_Dil() == LanguageWithOwnLetters;
        // Replaces just the font's name, so the column's other font settings stay.
        if (!IsThemed() && (hasOwnLetters || IsSessionRightToLeft())) font.SetName(Font()->Name());
    }
    if (IsThemed() && cell.state & gdFocused) font.SetColor(clHighlightText);
    // The classic look shows a mark by the font's colour, the themed one by the background.
    if (!IsThemed() && cell.isMarked) font.SetColor(selectedRowColor_);
}

// In themed grids titles are left-aligned unless CustomAlignedTitle is set. A line break splits a cell that is high
// enough into an upper and a lower half.
void TStrGrid::PaintText(TCanvas& canvas, const PaintedCell& cell, const QString& text) const {
    const bool isTitle = cell.row < FixedRows();
    const bool isAligned = cell.column && (!isTitle || CustomAlignedTitle || !IsThemed());
    const auto format = SideOf(isAligned ? cell.column->Alignment() : taLeftJustify) | TCanvas::tfVerticalCenter |
                        TCanvas::tfNoPrefix | TCanvas::tfEndEllipsis;
    // Titles are trimmed first, so a line break at either end doesn't count as a split.
    const QStringList lines = (isTitle ? text.trimmed() : text).split(u"\r\n"_s);
    QRect place = cell.place.adjusted(Look::NeighbourGap, 0, -Look::NeighbourGap, 0);
    const bool hasRoomForTwo = place.height() >= 2 * canvas.TextHeight(text);
    // Without room for two lines, "A\r\nB" is drawn as "A B".
    if (lines.size() == 1 || !hasRoomForTwo) return canvas.DrawText(place, lines.join(u' '), format);
    place.setHeight(place.height() / 2);
    canvas.DrawText(place, lines.front(), format);
    // Further lines share the lower half: "A\r\nB\r\nC" shows A above and "B C" below.
    canvas.DrawText(place.translated(0, place.height()), lines.mid(1).join(u' '), format);
}

int TStrGrid::MaxColumnWidth() const {
    constexpr double ofGrid = 0.85;
    // A grid 1000 wide allows columns of up to 850.
    return qRound(Width() * ofGrid);
}

void TStrGrid::AdjustColumnWidth(const TCanvas& canvas, const TStrColumn* column, int col, const QString& text) {
    const int widest = MaxColumnWidth();
    int width = ColWidths(col);
    // With a gap of 4, grid lines of 1 and a text of 120, a column of 100 grows to 130, as 128
    // exceeds 100. At the next drawing 128 no longer exceeds 130, so the width settles. Columns
    // that need no growth are just cut to the limit, unless they are fixed.
    if (column && column->ColMaxWidth && canvas.TextWidth(text) + 2 * Look::NeighbourGap > width)
        width = std::min(canvas.TextWidth(text) + 2 * Look::NeighbourGap + 2 * GridLineWidth(), widest);
    else if (col >= FixedCols())
        width = std::min(width, widest);
    // This runs while painting, so an unchanged width is not set again.
    if (width != ColWidths(col)) SetColWidths(col, width);
}
