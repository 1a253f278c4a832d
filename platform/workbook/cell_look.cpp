/*
 * Turns a cell's style into things to draw: alignment flags, filled boxes and border lines.
 * Nothing is painted here; callers get plain values and draw them with their own units and
 * clipping. The functions share no state, and the cell's value matters for the General alignment
 * alone.
 */
#include "platform/workbook/cell_look.h"

namespace {

int FlagsOf(HorizontalAlignment alignment, const CellValue& value) {
    switch (alignment) {
        case HorizontalAlignment::General:
            // Booleans, errors and blanks are centred.
            return value.IsText() ? Qt::AlignLeft : value.IsNumber() ? Qt::AlignRight : Qt::AlignHCenter;
        case HorizontalAlignment::Center:
        case HorizontalAlignment::Distributed: return Qt::AlignHCenter;
        case HorizontalAlignment::Right: return Qt::AlignRight;
        case HorizontalAlignment::Justify: return Qt::AlignJustify;
        // Left and Fill end here. The repeating that Fill asks for is done by CellPainter::TextOf.
        default: return Qt::AlignLeft;
    }
}

int FlagsOf(VerticalAlignment alignment) {
    switch (alignment) {
        case VerticalAlignment::Top:
        case VerticalAlignment::Justify: return Qt::AlignTop;
        case VerticalAlignment::Bottom: return Qt::AlignBottom;
        default: return Qt::AlignVCenter;
    }
}

QLineF EdgeOf(const QRectF& cell, CellSide side) {
    switch (side) {
        case LeftSide: return {cell.topLeft(), cell.bottomLeft()};
        case RightSide: return {cell.topRight(), cell.bottomRight()};
        case TopSide: return {cell.topLeft(), cell.topRight()};
        case BottomSide: break;
    }
    return {cell.bottomLeft(), cell.bottomRight()};
}

}  // namespace

int AlignmentOf(const CellStyle& style, const CellValue& value) {
    return FlagsOf(style.horizontal, value) | FlagsOf(style.vertical);
}

std::vector<PageBox> BackgroundOf(const CellStyle& style, const QRectF& cell) {
    static constexpr Qt::BrushStyle patterns[] = {
        Qt::NoBrush,    Qt::SolidPattern, Qt::Dense4Pattern, Qt::Dense3Pattern,    Qt::Dense5Pattern, Qt::HorPattern,
        Qt::VerPattern, Qt::FDiagPattern, Qt::BDiagPattern,  Qt::DiagCrossPattern, Qt::CrossPattern,
    };
    std::vector<PageBox> boxes;
    if (style.Fill() != clNone) boxes.push_back({cell, style.Fill()});
    // Fill() has already dealt with patterns 0 and 1. From 2 on, the pattern is a second box that
    // must follow the background, since its gaps let that show through. Pattern 5 gives
    // HorPattern, while 11 and above are past the table and become Dense6Pattern.
    if (style.pattern > 1)
        boxes.push_back({cell, style.patternColor == clNone ? clBlack : style.patternColor,
                         style.pattern < int(std::size(patterns)) ? patterns[style.pattern] : Qt::Dense6Pattern});
    return boxes;
}

std::vector<PageLine> BordersOf(const CellStyle& style, const QRectF& cell) {
    constexpr double doubleGap = 1.5;
    std::vector<PageLine> lines;
    for (const CellSide side : CellSides) {
        const auto [kind, color] = style.borders[side];
        PageLine line{.line = EdgeOf(cell, side), .color = color};
        switch (kind) {
            // This continues the loop over the sides, so no line is stored; the `break`s lead to
            // the push_back below.
            case LineStyle::None: continue;
            case LineStyle::Thin: break;
            case LineStyle::Medium: line.width *= 2; break;
            case LineStyle::Thick: line.width *= 3; break;
            case LineStyle::Hair: line.width /= 2; break;
            case LineStyle::Dashed: line.style = Qt::DashLine; break;
            case LineStyle::Dotted: line.style = Qt::DotLine; break;
            case LineStyle::Double:
                lines.push_back(line);
                // The outer line is already stored. The inner one is the same side of a smaller
                // cell: for a cell of 100 by 20, the top lines run from (0, 0) to (100, 0) and
                // from (1.5, 1.5) to (98.5, 1.5).
                line.line = EdgeOf(cell.adjusted(doubleGap, doubleGap, -doubleGap, -doubleGap), side);
        }
        lines.push_back(line);
    }
    return lines;
}
