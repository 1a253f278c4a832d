/*
 * Draws the signs, texts and lines that the cells of a grid are made of. A cell draws lines only
 * at its right and bottom edges, so that neighbours share one, and texts keep clear of them.
 * Measuring and drawing a paragraph use the same text width; otherwise the height wouldn't fit the
 * wrapped lines.
 */
#include "platform/grids/cx_signs.h"

#include <QPainter>

#include "platform/controls/look.h"

namespace {

// The extra pixel at the right and at the bottom is for the lines of DrawCellLines.
QRect TextRect(const QRect& cell) { return cell.adjusted(Look::NeighbourGap, 0, -Look::NeighbourGap - 1, -1); }

int FlagsOf(TControl::TAlignment alignment) {
    return Qt::AlignVCenter | (alignment == TControl::taRightJustify ? Qt::AlignRight
                               : alignment == TControl::taCenter     ? Qt::AlignHCenter
                                                                     : Qt::AlignLeft);
}

}  // namespace

void DrawSign(QPainter& painter, const QRect& place, CxSign sign, const QColor& color) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // QRect::center() rounds down: for a width of 14 starting at 0 it is 6, and 1 more gives 7.
    // The shapes below have their origin there.
    painter.translate(place.center() + QPoint(1, 1));
    painter.setBrush(color);
    // Filled shapes get no outline, which would make them larger. The signs made of lines need a
    // pen.
    painter.setPen(sign == CxSign::Cross || sign == CxSign::List ? QPen(color, 1.5) : QPen(Qt::NoPen));
    switch (sign) {
        case CxSign::Up: painter.drawPolygon(QPolygon({{-4, 2}, {4, 2}, {0, -3}})); break;
        case CxSign::Down: painter.drawPolygon(QPolygon({{-4, -2}, {4, -2}, {0, 3}})); break;
        case CxSign::Right: painter.drawPolygon(QPolygon({{-2, -4}, {-2, 4}, {3, 0}})); break;
        case CxSign::Funnel:
            painter.drawPolygon(QPolygon({{-5, -4}, {5, -4}, {1, 1}, {1, 5}, {-1, 4}, {-1, 1}}));
            break;
        case CxSign::Cross: painter.drawLines(QList<QLine>{{-3, -3, 3, 3}, {-3, 3, 3, -3}}); break;
        case CxSign::List: painter.drawLines(QList<QLine>{{-3, -4, 3, -4}, {-3, 0, 3, 0}, {-3, 4, 3, 4}}); break;
    }
    painter.restore();
}

void DrawCellText(QPainter& painter, const QRect& cell, const QString& text, TControl::TAlignment alignment) {
    if (text.isEmpty()) return;
    const QRect place = TextRect(cell);
    painter.drawText(place, FlagsOf(alignment) | Qt::TextSingleLine,
                     painter.fontMetrics().elidedText(text, Qt::ElideRight, place.width(), Qt::TextSingleLine));
}

void DrawCellParagraph(QPainter& painter, const QRect& cell, const QString& text, TControl::TAlignment alignment) {
    painter.drawText(TextRect(cell), FlagsOf(alignment) | Qt::TextWordWrap, text);
}

int ParagraphHeight(const QFont& font, int cellWidth, const QString& text) {
    // Only the width matters. The height of 2 is 1 after TextRect, and the result may grow beyond
    // it.
    return QFontMetrics(font).boundingRect(TextRect(QRect(0, 0, cellWidth, 2)), Qt::TextWordWrap, text).height();
}

void DrawCellLines(QPainter& painter, const QRect& cell, const QColor& color) {
    painter.fillRect(cell.right(), cell.top(), 1, cell.height(), color);
    painter.fillRect(cell.left(), cell.bottom(), cell.width(), 1, color);
}
