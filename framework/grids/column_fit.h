#pragma once

#include <vector>

// Shares the width of a grid among its columns.
struct ColumnToFit {
    int ownWidth = 0;     // as the form gives it; below 0 it is hidden
    int neededWidth = 0;  // by its longest text
    bool isNumber = false;
};

// Columns give up what they don't need before another one's text is cut. A number never is, even when the grid must
// scroll for it: a long name beside it would only push it out of sight. Spare room goes to the texts that are cut, then
// to all alike until they are twice as wide. None gets wider than `maxWidth`.
std::vector<int> FitColumnWidths(const std::vector<ColumnToFit>& columns, int availableWidth, int maxWidth);
