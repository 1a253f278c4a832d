#include "platform/workbook/blank_styles.h"

namespace {

template <class Item>
const Item& ItemAt(const std::map<int, Item>& stretches, int line) {
    return std::prev(stretches.upper_bound(std::max(line, 0)))->second;
}

// Changes the items of the area's lines. If the area reaches the sheet's end, no stretch begins behind it, so lines
// that move in there after a deletion look like their neighbours.
template <class Item, class Change>
void ChangeStretch(std::map<int, Item>& stretches, const CellArea& area, Axis axis, Change change) {
    const int first = area.first[axis];
    const int last = area.last[axis];
    stretches.try_emplace(first, ItemAt(stretches, first));
    if (!area.ReachesEnd(axis)) stretches.try_emplace(last + 1, ItemAt(stretches, last + 1));
    for (auto each = stretches.find(first); each != stretches.end() && each->first <= last; ++each)
        change(each->second);
    for (auto each = stretches.find(first); each != stretches.end() && each->first <= last + 1;) {
        const bool repeats = each != stretches.begin() && std::prev(each)->second == each->second;
        each = repeats ? stretches.erase(each) : std::next(each);
    }
}

template <class Item>
void ShiftStretches(std::map<int, Item>& stretches, int first, int count) {
    std::map<int, Item> shifted;
    for (auto& [line, item] : stretches)
        shifted[line <= first ? line : std::max(line + count, first)] = std::move(item);
    stretches = std::move(shifted);
}

}  // namespace

const BlankStyles::Runs& BlankStyles::OfRow(int row) const { return ItemAt(bands_, row); }
StyleId BlankStyles::At(CellPosition at) const { return ItemAt(OfRow(at.row), at.column); }

void BlankStyles::Change(const CellArea& area, const std::function<StyleId(StyleId)>& change) {
    ChangeStretch(bands_, area, Axis::Rows, [&](Runs& runs) {
        ChangeStretch(runs, area, Axis::Columns, [&](StyleId& style) { style = change(style); });
    });
}

void BlankStyles::Shift(Axis axis, int first, int count) {
    if (axis == Axis::Rows) return ShiftStretches(bands_, first, count);
    for (auto& [row, runs] : bands_) ShiftStretches(runs, first, count);
}
