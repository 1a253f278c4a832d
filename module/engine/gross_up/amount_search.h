#pragma once

#include <functional>

// The result of one calculation: how far it is above the target, and by how much it rises with the amount.
struct Probe {
    double difference = 0;
    double slope = 1;
};

struct FoundAmount {
    double amount = 0;
    double difference = 0;  // 0 when the amount gives exactly the target
    int runs = 0;
    bool hasInfluence = true;  // false when the amount doesn't change the result
};

// Finds the amount with `decimals` decimals for which the difference is 0, or the nearest one when there is none. Apart
// from rounding, the result of `calculate` must rise with the amount. Needs two to four runs when the slope is right,
// and never more than `MaxRuns`.
inline constexpr int MaxRuns = 80;
FoundAmount FindAmount(double start, int decimals, const std::function<Probe(double amount)>& calculate);
