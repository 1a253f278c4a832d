#pragma once

#include <array>

// How many of each banknote and coin an amount takes, the largest first.
void CountDenominations(std::array<int, 21>& counts, double amount);
