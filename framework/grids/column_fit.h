#pragma once

#include <vector>

// A column that gets its share of the grid's width from FitColumnWidths.
struct ColumnToFit {
    int ownWidth = 0;     // width that the form has set; below 0 the column is hidden
    int neededWidth = 0;  // width that its longest text needs
    bool isNumber = false;
};

// Returns a width for each column, at most `maxWidth`. Columns give up width that they don't need before any text is
// cut. Numbers are never cut, even when the grid must scroll for them. Spare width goes to columns whose texts are cut,
// then to all until they are twice as wide.
std::vector<int> FitColumnWidths(const std::vector<ColumnToFit>& columns, int availableWidth, int maxWidth);
