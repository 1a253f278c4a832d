#pragma once

#include "module/common/months.h"

// The points of the employer's premium that the treasury takes over under law 5763 article 24. They were five for
// everybody until 2024; since then they differ by sector and year, so the clerk enters them from a month on.
double TreasuryPoints(const CompanyMonth& month);
void StoreTreasuryPoints(const CompanyMonth& month, double points);
