/*
 * Converts between written cell names and rectangles of positions that count from 0, and adjusts
 * rectangles when lines are inserted or deleted. ParseArea has ParseCorner read each side of the
 * colon, widens an axis that the name leaves out to the whole sheet, and lets Between order and
 * clamp the corners.
 */
#include "platform/workbook/cell_area.h"

namespace {

constexpr int Alphabet = 26;

// If the name gives only a row or only a column, the other one is -1.
std::optional<CellPosition> ParseCorner(QStringView name) {
    CellPosition oneBased;
    for (const QChar c : name) {
        const char16_t sign = c.unicode() >= u'a' ? c.unicode() - (u'a' - u'A') : c.unicode();
        // Letters count only before the first digit. "AB12" gives column 1 * 26 + 2 = 28 and row
        // 12, which becomes row 11 and column 27.
        if (sign >= u'A' && sign <= u'Z' && oneBased.row == 0)
            oneBased.column = oneBased.column * Alphabet + (sign - u'A' + 1);
        else if (c >= u'0' && c <= u'9' && (c != u'0' || oneBased.row > 0))
            oneBased.row = oneBased.row * 10 + c.digitValue();
        else if (c != u'$')
            return std::nullopt;
        // Checked after each sign, so that a long name can't overflow the numbers.
        if (oneBased.row > LineLimit(Axis::Rows) || oneBased.column > LineLimit(Axis::Columns)) return std::nullopt;
    }
    if (oneBased == CellPosition()) return std::nullopt;
    return CellPosition{oneBased.row - 1, oneBased.column - 1};
}

}  // namespace

std::optional<CellArea> ParseArea(QStringView name) {
    const qsizetype colon = name.indexOf(u':');
    // Without a colon, left(-1) returns the whole name.
    std::optional<CellPosition> first = ParseCorner(name.left(colon).trimmed());
    std::optional<CellPosition> last = colon < 0 ? first : ParseCorner(name.sliced(colon + 1).trimmed());
    if (!first || !last) return std::nullopt;
    for (const Axis axis : {Axis::Rows, Axis::Columns}) {
        if (((*first)[axis] < 0) != ((*last)[axis] < 0)) return std::nullopt;
        // Between clamps the missing axis: for "B:D" the rows -1 and 1,048,576 become 0 and
        // 1,048,575.
        if ((*first)[axis] < 0) (*last)[axis] = LineLimit(axis);
    }
    return CellArea::Between(*first, *last);
}

bool CellArea::AdjustToLineChange(Axis axis, int firstLine, int count) {
    if (CoversAll(axis)) return true;
    int& from = first[axis];
    int& to = last[axis];
    if (from >= firstLine) from = std::max(from + count, firstLine);
    if (to >= firstLine) to = std::clamp(to + count, firstLine - 1, LineLimit(axis) - 1);
    return from <= to;
}

CellArea CellArea::Between(CellPosition a, CellPosition b) {
    CellArea area;
    for (const Axis axis : {Axis::Rows, Axis::Columns}) {
        area.first[axis] = std::clamp(std::min(a[axis], b[axis]), 0, LineLimit(axis) - 1);
        area.last[axis] = std::clamp(std::max(a[axis], b[axis]), 0, LineLimit(axis) - 1);
    }
    return area;
}

CellArea CellArea::OfLines(Axis axis, int first, int last) {
    CellPosition from, to;
    from[axis] = first;
    to[axis] = last;
    to[OtherAxis(axis)] = LineLimit(OtherAxis(axis)) - 1;
    return Between(from, to);
}

CellArea CellArea::UnionWith(const CellArea& other) const {
    return {{std::min(first.row, other.first.row), std::min(first.column, other.first.column)},
            {std::max(last.row, other.last.row), std::max(last.column, other.last.column)}};
}

QString ColumnLetters(int column) {
    QString letters;
    // The -1 is needed because no letter stands for zero: 27 gives B, then 27 / 26 - 1 = 0 gives
    // A, so the result is "AB".
    for (; column >= 0; column = column / Alphabet - 1) letters.prepend(QChar(u'A' + column % Alphabet));
    return letters;
}
