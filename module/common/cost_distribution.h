#pragma once

#include <QString>

class TXQuery;

// Selects the shares by which the current company distributes costs. AddCostDistributionRows creates those of the 37
// rows that are missing.
QString GetCostDistributionSQL();

void AddCostDistributionRows(TXQuery& query);

// Whether both point to the same object, not just to equal ones.
inline bool IsSameReference(const void* a, const void* b) { return a == b; }
