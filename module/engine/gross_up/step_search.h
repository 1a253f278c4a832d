#pragma once

#include <functional>

struct StepSearch {
    // What the month pays with that amount.
    std::function<double(double amount)> CalculatePaid;
    double Target = 0;
    bool FallsWithAmount = false;  // the more of the amount, the less is paid
    bool HasCents = true;          // otherwise the smallest step is a whole unit
};

// Walks from the start towards the target in steps of falling powers of ten, and gives the amount at which it stops,
// unrounded. Often several grosses pay the same net; this walk decides which of them is stored, so a quicker search
// would move wages and premium bases by cents. It may stop beside the target, and gives up after `MaxSteps`.
inline constexpr int MaxSteps = 200;
double WalkToTarget(const StepSearch& Search, double Start);

// The first step for a distance: the largest power of ten below it, at least 1.
double StepForDifference(double Difference);
