#include "platform/workbook/cell_area.h"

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
    to[Across(axis)] = LineLimit(Across(axis)) - 1;
    return Between(from, to);
}

CellArea CellArea::United(const CellArea& other) const {
    return {{std::min(first.row, other.first.row), std::min(first.column, other.first.column)},
            {std::max(last.row, other.last.row), std::max(last.column, other.last.column)}};
}

QString ColumnLetters(int column) {
    constexpr int alphabet = 26;
    QString letters;
    for (; column >= 0; column = column / alphabet - 1) letters.prepend(QChar(u'A' + column % alphabet));
    return letters;
}
