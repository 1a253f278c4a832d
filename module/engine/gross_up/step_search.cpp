/*
 * Moves an amount up or down until the pay calculated from it meets the target, dividing the step
 * by ten whenever the remaining difference is smaller than the step. The amount and its pay change
 * together, so the last calculation that ran belongs to the amount that is returned.
 */
#include "module/engine/gross_up/step_search.h"

#include <cmath>

#include "framework/foundation/amounts.h"
#include "module/common/payroll_settings.h"

namespace {

double Round2(double amount) { return RoundDecimal(amount, 2); }

class Walk {
public:
    Walk(const StepSearch& search, double start)
        : search_(search), amount_(start), paid_(search.CalculatePaid(start)) {}

    double Run() {
        const double least = search_.HasCents ? 0.01 : 1;
        double step = StepForDifference(Distance());
        while (Distance() < step && step > least) step /= 10;

        double lastUp = 0;
        double lastDown = 0;
        // Above the smallest step, a difference equal to the step is still walked. At the smallest
        // step it is accepted, so with cents a difference of 0.01 ends the loop.
        while (step > least ? Round2(Distance()) >= step : step == least && Round2(Distance()) > step) {
            const int direction = Direction();
            if (direction == 0 || steps_ >= MaxSteps) return amount_;
            StepToTarget(step);
            (direction > 0 ? lastUp : lastDown) = paid_;
            while (Round2(Distance()) < step && step >= least) step /= 10;
            // The search has passed the target from both sides by the same distance, and would go on like that for
            // ever.
            if (lastUp > 0 && lastDown > 0 && step >= least &&
                Round2((lastUp + lastDown) / 2) == Round2(search_.Target))
                return amount_;
        }
        // A cent that is still left is approached in tenths of a cent, so the result can have
        // three decimals.
        if (search_.HasCents && RoundAmount(Distance()) >= least) StepToTarget(least / 10);
        return amount_;
    }

private:
    double Distance() const { return std::fabs(paid_ - search_.Target); }

    int Direction() const {
        constexpr double noise = 1e-8;  // inaccuracy of adding doubles
        if (Distance() < noise) return 0;
        // When a higher amount lowers the pay, too little pay means going down.
        return (paid_ < search_.Target) != search_.FallsWithAmount ? 1 : -1;
    }

    // Goes on in steps of this size until the target is met or passed.
    void StepToTarget(double step) {
        const int direction = Direction();
        for (; direction != 0 && Direction() == direction && steps_ < MaxSteps; ++steps_) {
            amount_ += direction * step;
            paid_ = search_.CalculatePaid(amount_);
        }
    }

    const StepSearch& search_;
    double amount_;
    double paid_;
    int steps_ = 0;
};

}  // namespace

double WalkToTarget(const StepSearch& Search, double Start) { return Walk(Search, Start).Run(); }

// A difference of 250 gives 100, but exactly 100 gives 10, because the comparison is strict.
double StepForDifference(double Difference) {
    if (Difference > 1e11) return 1;
    double step = 1;
    while (step * 10 < Difference) step *= 10;
    return step;
}
