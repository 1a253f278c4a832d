#pragma once

#include "framework/forms/grid_box_params.h"

// What a selection box shows, after its filters.
struct GridBoxRows {
    std::vector<TGridColumn> columns;
    std::vector<std::vector<Variant>> records;
};
GridBoxRows ReadGridBoxRows(const TZelGridBoxParams& params);

// Without the blanks around them, and as the database compares.
bool CompareValues(const QString& a, const QString& b);
