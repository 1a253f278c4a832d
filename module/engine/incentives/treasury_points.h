#pragma once

#include "module/common/months.h"

// The percentage points of the employer's premium that the treasury takes over under law 5763 article 24. They were
// five for everybody until 2024. Since then they differ by sector and year, so the clerk enters them with the month
// from which they apply.
double TreasuryPoints(const CompanyMonth& month);
void StoreTreasuryPoints(const CompanyMonth& month, double points);
