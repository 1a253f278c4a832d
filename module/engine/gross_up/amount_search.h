#pragma once

#include <functional>

// How far a calculation is above what it should give, and by how much it rises with the amount.
struct Probe {
    double difference = 0;
    double slope = 1;
};

struct FoundAmount {
    double amount = 0;
    double difference = 0;  // 0 when the amount gives exactly what was asked
    int runs = 0;
    bool hasInfluence = true;  // whether the amount has any influence
};

// Finds the amount, written with so many decimals, for which the difference is 0 to the last of them; the nearest one
// when there is none.
// The calculation must rise with the amount but for its rounding. Needs two to four runs where the slope is right and
// never more than `MaxRuns`.
inline constexpr int MaxRuns = 80;
FoundAmount FindAmount(double start, int decimals, const std::function<Probe(double amount)>& calculate);
