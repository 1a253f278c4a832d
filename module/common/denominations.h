#pragma once

#include <array>

// How many of each banknote and coin are needed to pay an amount, the largest first.
void CountDenominations(std::array<int, 21>& counts, double amount);
