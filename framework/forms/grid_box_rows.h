#pragma once

#include "framework/forms/grid_box_params.h"

// The columns and rows that a selection box shows after filtering.
struct GridBoxRows {
    std::vector<TGridColumn> columns;
    std::vector<std::vector<Variant>> records;
};
GridBoxRows ReadGridBoxRows(const TZelGridBoxParams& params);

// Whether two texts are equal for the database. Blanks around them don't count.
bool CompareValues(const QString& a, const QString& b);
