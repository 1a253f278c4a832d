#pragma once

#include <QString>

class TXQuery;

// The current company's shares by which costs are distributed: 37 rows, made when they are missing.
QString GetCostDistributionSQL();

void AddCostDistributionRows(TXQuery& query);
