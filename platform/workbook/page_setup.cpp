#include "platform/workbook/page_setup.h"

CellArea ExtendFromClassicLimits(CellArea area) {
    constexpr CellPosition end = {16'383, 255};
    // A report with more than 16,384 rows may also mean only row 16,384, so only areas that begin near the top are
    // extended.
    constexpr int nearTheTop = 1000;
    if (area.last.row == end.row && area.first.row < nearTheTop) area.last.row = WholeSheet.last.row;
    if (area.last.column >= end.column && area.first.column < end.column) area.last.column = WholeSheet.last.column;
    return area;
}

PageSetup::Lines PageSetup::TitleLines(Axis axis) const {
    for (const QStringView name : QStringView(titles).split(u',')) {
        const std::optional<CellArea> named = ParseArea(name);
        if (!named) continue;
        const CellArea area = ExtendFromClassicLimits(*named);
        // A page can't repeat the whole sheet, so titles that name it mean the first row and the first column.
        if (area == WholeSheet) return {0, 0};
        const bool areRows = !area.CoversAll(Axis::Rows);
        if (areRows == (axis == Axis::Rows)) return {area.first[axis], area.last[axis]};
    }
    return {};
}
