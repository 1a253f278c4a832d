#pragma once

#include <functional>
#include <map>

#include "platform/workbook/cell_area.h"
#include "platform/workbook/cell_style.h"

// The styles of cells that don't exist yet. Reports format a whole sheet before they write its first cell, so this
// needs memory only where the style changes, not for each cell.
class BlankStyles {
public:
    using Runs = std::map<int, StyleId>;  // a style applies from its column up to the next entry

    StyleId At(CellPosition at) const;
    const Runs& OfRow(int row) const;
    void Change(const CellArea& area, const std::function<StyleId(StyleId)>& change);
    // Moves the styles when `count` lines are inserted at `first`, or removed if `count` is negative. New lines get the
    // style of the line that they push aside.
    void Shift(Axis axis, int first, int count);

private:
    std::map<int, Runs> bands_ = {{0, {{0, PlainStyle}}}};  // each entry applies from its row up to the next one
};
