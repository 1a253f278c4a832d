/*
 * Shares out a grid's width in three steps: set starting widths, take back width that texts don't
 * need, then let columns grow, first to their full text and then to double.
 */
#include "framework/grids/column_fit.h"

#include <algorithm>

namespace {

// Widens each column by the same share of what it lacks to its `wanted` width. Returns the unused part of `spare`.
int Grow(std::vector<int>& widths, const std::vector<int>& wanted, int spare) {
    // Dividing by what is still lacking passes rounding losses on: with 2 spare and lacks of 1 and
    // 2, the shares are 0 and 2.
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

std::vector<int> FitColumnWidths(const std::vector<ColumnToFit>& columns, int availableWidth, int maxWidth) {
    std::vector<int> widths, uncutWidths, doubledWidths;
    int lacking = 0;
    for (const ColumnToFit& column : columns) {
        const int uncut =
            column.ownWidth <= 0 ? column.ownWidth : std::min(std::max(column.ownWidth, column.neededWidth), maxWidth);
        widths.push_back(column.isNumber ? uncut : std::min(column.ownWidth, maxWidth));
        uncutWidths.push_back(uncut);
        doubledWidths.push_back(std::min(2 * uncut, maxWidth));
        availableWidth -= std::max(widths.back(), 0);
        lacking += uncutWidths.back() - widths.back();
    }
    for (size_t i = 0; i < columns.size() && availableWidth < lacking; ++i) {
        // With 10 available and 30 lacking, a column of 100 that needs 85 gives up 15. The loop
        // condition keeps the upper bound above 0.
        const int unused = columns[i].neededWidth > 0
                               ? std::clamp(widths[i] - columns[i].neededWidth, 0, lacking - availableWidth)
                               : 0;
        // Lowering the target too keeps the first Grow from giving the width back.
        if (unused > 0) uncutWidths[i] = widths[i] -= unused;
        availableWidth += unused;
    }
    Grow(widths, doubledWidths, Grow(widths, uncutWidths, availableWidth));
    return widths;
}
