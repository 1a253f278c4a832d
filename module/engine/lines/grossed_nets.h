#pragma once

#include <vector>

#include "module/engine/lines/item_lines.h"

// For lines that are calculated anew. One that had the gross of its net is left with the net alone, and would pay less
// than was agreed until somebody thinks of it.
class GrossedNets {
public:
    explicit GrossedNets(const EmployeeMonth& month) : month_(month) {}

    // The same net keeps its gross, and so does one that wasn't due. With another net the line pays nothing until the
    // grosses of all are looked for.
    void Keep(ItemKey item, const LineAmounts& before);
    // After another item or value. It may not be agreed as net, or not any more.
    void Follow(const TDataSet& HesapDet, const LineAmounts& before);
    void GrossUp(const TDataSet& SicilAy);

private:
    const EmployeeMonth month_;
    std::vector<ItemKey> changed_;
};
