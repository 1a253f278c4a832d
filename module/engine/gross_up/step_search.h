#pragma once

#include <functional>

struct StepSearch {
    // Returns what the month pays with that amount.
    std::function<double(double amount)> CalculatePaid;
    double Target = 0;
    bool FallsWithAmount = false;  // the higher the amount, the less is paid
    bool HasCents = true;          // otherwise the smallest step is a whole unit
};

// Walks from `Start` towards the target, in steps that get smaller by powers of ten, and returns the unrounded amount
// at which it stops. Often several grosses pay the same net. This walk decides which of them is stored, so a quicker
// search would change wages and premium bases by cents. It may stop a little beside the target, and gives up after
// `MaxSteps`.
inline constexpr int MaxSteps = 200;
double WalkToTarget(const StepSearch& Search, double Start);

// The first step for a distance: the largest power of ten below it, at least 1.
double StepForDifference(double Difference);
