#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/str_grid.h"
#include "platform/controls/canvas.h"
#include "platform/controls/font.h"
#include "platform/controls/look.h"
#include "platform/runtime/date_time.h"

namespace {

constexpr double WidestColumn = 0.85;  // of the grid

// Dates are kept as the database has them and shown in the calendar of the country.
QString ShownText(const QString& text) {
    if (!ThreadSession || ThreadSession->ZelvarCulture() != ncIran || !ParseDate(text)) return text;
    return CallStrDateToStrFarsi(text);
}

}  // namespace

void TStrGrid::SetDrawCellEnter(bool enter) {
    drawCellEnter_ = enter;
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

void TStrGrid::ZelDrawCell(int, int, int, int) { Invalidate(); }

void TStrGrid::DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) {
    if (!CustomAlignedTitle) TCustomGrid::DrawCell(canvas, col, row, place, state);
    if (!drawCellEnter_) return;
    const TStrColumn* column = row >= FixedRows() || CustomAlignedTitle ? ColumnAt(col) : nullptr;
    const QString text = ShownText(Cells(col, row));
    const bool isMarked = !markedRows_.empty() && markedRows_.contains(RowKey(row));
    PaintGround(canvas, column, row, isMarked, place, state);
    if (!column || column->ColVisible()) PaintText(canvas, column, text, isMarked, place, state);
    OnChangeCanvas(canvas, col, row);
    LimitWidth(canvas, ColumnAt(col), col, text);
    OnChangeCanvasRect(canvas, place, col, row);
}

void TStrGrid::PaintGround(TCanvas& canvas, const TStrColumn* column, int row, bool isMarked, const QRect& place,
                           TGridStates state) const {
    const TColor plain = column ? column->Color() : Color();
    const bool isOdd = row % 2 == 0 && (!column || column->DrawOddColor);
    TColor& brush = canvas.Brush()->Color;
    if (state & gdFixed)
        brush = titleBrushColor_;
    else if (state & gdFocused)
        brush = clHighlight;
    else if (isMarked && IsThemed())
        brush = clInfoBk;
    else if (isOdd)
        brush = oddRowColor_;
    else if (column && column->DrawGradient)
        return canvas.GradientRect(place, plain, clWindow, false);
    else
        brush = plain;
    canvas.FillRect(place);
}

void TStrGrid::PaintText(TCanvas& canvas, const TStrColumn* column, const QString& text, bool isMarked,
                         const QRect& place, TGridStates state) const {
    TFont& font = *canvas.Font();
    font.Assign(Font());
    if (state & gdFixed) {
        font.SetColor(TitleFontColor);
    } else {
        if (column) {
            column->Font()->Follow(Font()->Drawn());
            font.Assign(column->Font());
        }
        if (state & gdFocused)
            font.SetColor(clHighlightText);
        else if (isMarked && !IsThemed())
            font.SetColor(selectedRowColor_);
    }
    const TAlignment alignment = column ? column->Alignment() : taLeftJustify;
    const TCanvas::TTextFormat side = alignment == taRightJustify ? TCanvas::tfRight
                                      : alignment == taCenter     ? TCanvas::tfCenter
                                                                  : TCanvas::tfLeft;
    canvas.DrawText(place.adjusted(Look::NeighbourGap, 0, -Look::NeighbourGap, 0), text,
                    side | TCanvas::tfVerticalCenter | TCanvas::tfNoPrefix | TCanvas::tfEndEllipsis);
}

void TStrGrid::LimitWidth(const TCanvas& canvas, const TStrColumn* column, int col, const QString& text) {
    const int widest = qRound(Width() * WidestColumn);
    int width = ColWidths(col);
    if (column && column->ColMaxWidth && canvas.TextWidth(text) + 2 * Look::NeighbourGap > width)
        width = std::min(canvas.TextWidth(text) + 2 * Look::NeighbourGap + 2 * GridLineWidth(), widest);
    else if (col >= FixedCols())
        width = std::min(width, widest);
    if (width != ColWidths(col)) SetColWidths(col, width);
}
