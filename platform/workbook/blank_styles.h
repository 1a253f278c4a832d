#pragma once

#include <functional>
#include <map>

#include "platform/workbook/cell_area.h"
#include "platform/workbook/cell_style.h"

// The styles of the cells that don't exist yet. Reports format a whole sheet before they write its first cell, so
// this takes room by the edges between styles and not by cells.
class BlankStyles {
public:
    using Runs = std::map<int, StyleId>;  // each from its column up to the next

    StyleId At(CellPosition at) const;
    const Runs& OfRow(int row) const;
    void Change(const CellArea& area, const std::function<StyleId(StyleId)>& change);
    // Lines came, or went when the count is below zero. New ones look like the line that they push aside.
    void Shift(Axis axis, int first, int count);

private:
    std::map<int, Runs> bands_ = {{0, {{0, PlainStyle}}}};  // each from its row up to the next
};
