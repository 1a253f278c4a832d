#pragma once

#include <QString>

class TXQuery;

// The current company's shares by which costs are distributed: 37 rows, made when they are missing.
QString GetCostDistributionSQL();

void AddCostDistributionRows(TXQuery& query);

// The very same object, not one that is equal to it.
inline bool IsSameReference(const void* a, const void* b) { return a == b; }
