/*
 * Paints one cell at a time for a table view, including the parts of neighbouring texts that reach
 * into it. For each cell, paint collects its own text or the nearest ones beside it, each with
 * font, colour and place, and then draws in layers from the background up to the focus frame.
 * Drawing is clipped to the cell, so a long text appears whole only because the empty cells that
 * it crosses find it again through NearestTextBeside and draw their own part of it.
 */
#include "platform/workbook/cell_painter.h"

#include <QPainter>
#include <QTableView>

#include "platform/printing/frame_characters.h"
#include "platform/runtime/decimal.h"
#include "platform/runtime/number_text.h"
#include "platform/workbook/cell_look.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/number_format.h"

// A text and the place that it takes, which may be wider than its cell.
struct CellPainter::Text {
    QString letters;
    QFont font;
    QColor color;
    QRect place;
    int flags = 0;

    void Draw(QPainter& painter) const {
        painter.setFont(font);
        painter.setPen(color);
        // Wrapped texts go to drawText even if they contain frame characters. A framed text gets
        // back the bottom pixel that TextOf takes off, so that it spans the full height of the
        // row.
        if (HasFrameCharacters(letters) && !(flags & Qt::TextWordWrap))
            DrawFramedText(painter, QRectF(place).adjusted(0, 0, 0, 1), flags, letters);
        else
            painter.drawText(place, flags, letters);
    }
};

namespace {

constexpr int SelectionOpacity = 45;
constexpr int GridLineOpacity = 140;
constexpr int FocusWidth = 2;

QColor ToQColor(TColor color) { return QColor(ColorToRgb(color)); }

QColor WithOpacity(QColor color, int opacity) {
    color.setAlpha(opacity);
    return color;
}

void DrawBackground(QPainter& painter, const QRect& cell, const CellStyle& style, const QBrush& paper) {
    // The paper comes first, since a style may have no fill or a pattern with gaps.
    painter.fillRect(cell, paper);
    for (const PageBox& box : BackgroundOf(style, cell))
        painter.fillRect(cell, QBrush(ToQColor(box.color), box.pattern));
}

void DrawBorders(QPainter& painter, const QRect& cell, const CellStyle& style) {
    constexpr double pixelsPerPoint = 2;  // a thin line, half a point on paper, is one pixel
    // The right edge of a QRectF lies one past the last pixel: a cell of 10 pixels from 0 has its
    // right edge at 10, but its last pixel is 9. Without this adjustment the right and bottom
    // borders would be clipped away.
    for (const PageLine& line : BordersOf(style, QRectF(cell).adjusted(0, 0, -1, -1))) {
        // A hair line would be half a pixel wide and is raised to one; a thick line gets three.
        painter.setPen(QPen(ToQColor(line.color), std::max(line.width * pixelsPerPoint, 1.0), line.style));
        painter.drawLine(line.line);
    }
}

void DrawCommentMark(QPainter& painter, const QRect& cell) {
    constexpr int size = 6;
    const QPoint corner = cell.topRight();
    painter.setPen(Qt::NoPen);
    painter.setBrush(ToQColor(clRed));
    painter.drawPolygon(QPolygon({corner, corner - QPoint(size, 0), corner + QPoint(0, size)}));
    // Otherwise the focus frame, which paint draws later with drawRect, would be filled with red.
    painter.setBrush(Qt::NoBrush);
}

// Returns the formatted number, or "###" if it is too wide. A number without a format is first shown with fewer
// decimals.
QString NumberThatFits(double number, const NumberFormat& format, const QFontMetrics& metrics, int room) {
    QString text = format.Write(number);
    const auto fits = [&] { return metrics.horizontalAdvance(text) <= room; };
    // Only a General number loses digits, one per round, until it fits. Any other format keeps its
    // decimals and goes straight to the "###" check.
    for (int digits = Decimal::MaxDigits - 1; digits > 0 && format.IsGeneral(number) && !fits(); --digits) {
        const QString shorter = FloatToText(number, ProcessFormat(), digits);
        // Stop when fewer digits would switch between plain and exponent notation. The text is
        // then still too wide and becomes "###".
        if (shorter.contains(u'E') != text.contains(u'E')) break;
        text = shorter;
    }
    // With room for 30 pixels and a "#" of 8, this gives three of them. At least one is shown,
    // however narrow the column.
    return fits() ? text : QString(std::max(room / std::max(metrics.horizontalAdvance(u'#'), 1), 1), u'#');
}

// Extends the place on the side away from the alignment. If a text of 80 pixels has a place of 50,
// the other 30 go to the left for right alignment, 15 to each side for centred, and otherwise to
// the right.
QRect WidenTo(QRect place, int width, int flags) {
    const int more = std::max(width - place.width(), 0);
    const int leftwards = flags & Qt::AlignRight ? more : flags & Qt::AlignHCenter ? more / 2 : 0;
    return place.adjusted(-leftwards, 0, more - leftwards, 0);
}

}  // namespace

CellPainter::CellPainter(const SheetModel& model, QTableView& grid)
    : QAbstractItemDelegate(&grid), model_(model), grid_(grid) {}

bool CellPainter::IsEmpty(CellPosition at) const {
    const SheetCell* const cell = model_.View()->Cells().Find(at);
    // A stored empty text counts as empty too, so texts beside it may run across the cell.
    return !cell || cell->IsBlank() || cell->Constant() == CellValue(QString());
}

CellPainter::Text CellPainter::TextOf(CellPosition at, const QRect& cell) const {
    const CellValue value = model_.ShownValue(at);
    if (value.IsBlank()) return {.place = cell};
    const CellStyle& style = model_.View()->Cells().Style(at);
    // The letters of a number are filled in below, when the font metrics can tell how many fit.
    Text text{value.IsNumber() ? QString() : ReadableText(value, style),
              FontOf(style.font, model_.View()->ZoomFactor()), ToQColor(style.font.color),
              cell.adjusted(CellPadding, 0, -CellPadding, -1), AlignmentOf(style, value)};
    if (!model_.View()->Cells().Note(at).link.isEmpty()) {
        text.font.setUnderline(true);
        text.color = ToQColor(clBlue);
    }
    const QFontMetrics metrics(text.font);
    if (value.IsNumber()) {
        const NumberFormat format(style.numberFormat);
        // A number may also use the padding of one side: a cell of 100 pixels has a place of 94
        // but room for 97. TextDontClip below keeps the excess from being cut off.
        text.letters = NumberThatFits(*value.AsNumber(), format, metrics, text.place.width() + CellPadding);
        text.color = ToQColor(format.ColorOf(*value.AsNumber()).value_or(style.font.color));
        text.flags |= Qt::TextDontClip;
    } else if (style.horizontal == HorizontalAlignment::Fill) {
        // Only whole copies are shown: a text of 20 pixels fits four times into 94.
        const int times = text.place.width() / std::max(metrics.horizontalAdvance(text.letters), 1);
        text.letters = text.letters.repeated(std::max(times, 1));
    } else if (Wraps(style)) {
        text.flags |= Qt::TextWordWrap;
    } else if (value.IsText()) {
        text.flags |= Qt::TextSingleLine;
        text.place = WidenTo(text.place, metrics.horizontalAdvance(text.letters), text.flags);
    }
    return text;
}

// The text of the nearest cell to the left (`step` is -1) or right (1) that isn't empty. It may reach into this cell.
std::optional<CellPainter::Text> CellPainter::NearestTextBeside(CellPosition at, const QRect& cell, int step) const {
    const Worksheet& sheet = model_.View()->Cells();
    const auto beside = step < 0 ? sheet.CellsOfRow(at.row, 0, at.column - 1) : sheet.CellsOfRow(at.row, at.column + 1);
    for (size_t i = 0; i < beside.size(); ++i) {
        // To the left, the cells are walked from the last one back, so that the nearest comes
        // first.
        const CellPosition other{at.row, beside[step < 0 ? beside.size() - 1 - i : i].column};
        if (IsEmpty(other) || grid_.isColumnHidden(other.column)) continue;
        // A number, Boolean or error ends the search, since it neither leaves its cell nor lets a
        // farther text pass.
        if (other.column >= model_.Count(Axis::Columns) || !sheet.Value(other).IsText()) break;
        // Scrolling shifts both positions equally and cancels out. A neighbour directly to the
        // left that is 80 pixels wide gives -80.
        const int distance = grid_.columnViewportPosition(other.column) - grid_.columnViewportPosition(at.column);
        return TextOf(other, QRect(cell.left() + distance, cell.top(), grid_.columnWidth(other.column), cell.height()));
    }
    return std::nullopt;
}

void CellPainter::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    const QRect cell = option.rect;
    if (!model_.View()) return painter->fillRect(cell, option.palette.base());
    const CellPosition at = PositionOf(index);
    const bool isEmpty = IsEmpty(at);
    const CellPosition next{at.row, at.column + 1};
    // Despite its name, this is the cell's own text if it has one. Only an empty cell looks to the
    // left.
    const auto fromLeft = isEmpty ? NearestTextBeside(at, cell, -1) : TextOf(at, cell);
    const auto fromRight = NearestTextBeside(at, cell, 1);
    // True if a text runs over the right edge. The grid line there is then left out, so that it
    // doesn't cut through the letters.
    const bool isCrossed = (fromLeft && fromLeft->place.right() > cell.right() && IsEmpty(next)) ||
                           (fromRight && fromRight->place.left() < cell.right() && isEmpty);

    painter->save();
    // Intersecting keeps the clip that the view has already set.
    painter->setClipRect(cell, Qt::IntersectClip);
    DrawBackground(*painter, cell, model_.View()->Cells().Style(at), option.palette.base());
    // Grid lines go over the background, which would hide them, and under the borders, which
    // replace them.
    painter->setPen(WithOpacity(ToQColor(clBtnShadow), GridLineOpacity));
    painter->drawLine(cell.bottomLeft(), cell.bottomRight());
    if (!isCrossed) painter->drawLine(cell.topRight(), cell.bottomRight());
    DrawBorders(*painter, cell, model_.View()->Cells().Style(at));
    const bool isFocused = model_.View()->FocusedCell() == at;
    // The tint lies below the texts, so letters keep their colour. The focused cell gets its frame
    // instead.
    if (option.state & QStyle::State_Selected && !isFocused)
        painter->fillRect(cell, WithOpacity(ToQColor(clHighlight), SelectionOpacity));
    if (fromLeft && fromLeft->place.intersects(cell)) fromLeft->Draw(*painter);
    if (fromRight && isEmpty && fromRight->place.intersects(cell)) fromRight->Draw(*painter);
    if (!model_.View()->Cells().Note(at).comment.isEmpty()) DrawCommentMark(*painter, cell);
    if (isFocused) {
        painter->setPen(QPen(ToQColor(clHighlight), FocusWidth, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
        // The pen is two pixels wide and centred on its path, so moving the path in by one keeps
        // the whole frame inside the clip.
        painter->drawRect(cell.adjusted(1, 1, -1, -1));
    }
    painter->restore();
}
