#include "framework/grids/column_fit.h"

#include <algorithm>

namespace {

// Each gets the same part of what it lacks. Answers with what is left.
int Grow(std::vector<int>& widths, const std::vector<int>& wanted, int spare) {
    int lacking = 0;
    for (size_t i = 0; i < widths.size(); ++i) lacking += std::max(wanted[i] - widths[i], 0);
    for (size_t i = 0; i < widths.size() && spare > 0 && lacking > 0; ++i) {
        const int lacks = std::max(wanted[i] - widths[i], 0);
        const int share = std::min(lacks, int(static_cast<long long>(spare) * lacks / lacking));
        widths[i] += share;
        spare -= share;
        lacking -= lacks;
    }
    return spare;
}

}  // namespace

std::vector<int> FitColumnWidths(const std::vector<ColumnWish>& columns, int room, int widest) {
    std::vector<int> widths, whole, roomy;
    int lacking = 0;
    for (const ColumnWish& column : columns) {
        const int uncut = column.own <= 0 ? column.own : std::min(std::max(column.own, column.needed), widest);
        widths.push_back(column.isNumber ? uncut : std::min(column.own, widest));
        whole.push_back(uncut);
        roomy.push_back(std::min(2 * uncut, widest));
        room -= std::max(widths.back(), 0);
        lacking += whole.back() - widths.back();
    }
    for (size_t i = 0; i < columns.size() && room < lacking; ++i) {
        const int unused = columns[i].needed > 0 ? std::clamp(widths[i] - columns[i].needed, 0, lacking - room) : 0;
        if (unused > 0) whole[i] = widths[i] -= unused;
        room += unused;
    }
    Grow(widths, roomy, Grow(widths, whole, room));
    return widths;
}
