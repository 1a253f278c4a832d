#include "module/engine/gross_up/amount_search.h"

#include <cmath>
#include <cstdint>
#include <optional>

namespace {

// Amounts in units of the last decimal, so that the search can end between two neighbouring numbers.
struct Point {
    std::int64_t amount = 0;
    std::int64_t difference = 0;
    double slope = 1;
};

// Makes `point` the new lower or upper end of the search. Each tax is rounded by itself, so a slightly higher amount
// may pay a cent less. A point that doesn't fit the two ends found so far is ignored.
void NarrowRange(std::optional<Point>& below, std::optional<Point>& above, const Point& point) {
    std::optional<Point>& side = point.difference < 0 ? below : above;
    std::optional<Point>& other = point.difference < 0 ? above : below;
    const bool inOrder = !other || (point.difference < 0) == (point.amount < other->amount);
    if (inOrder) {
        side = point;
    } else if (!side) {
        side = point;
        other.reset();
    }
}

std::int64_t NextAmount(const Point& last, const std::optional<Point>& previous, const std::optional<Point>& below,
                        const std::optional<Point>& above, int runs) {
    double slope = last.slope;
    if (previous && previous->amount != last.amount && std::abs(last.difference) > std::abs(previous->difference) / 4) {
        slope = double(last.difference - previous->difference) / double(last.amount - previous->amount);
        if (slope == 0) return last.amount + 2 * (last.amount - previous->amount);
    }
    const std::int64_t direction = last.difference < 0 ? 1 : -1;
    std::int64_t step = slope > 0 ? std::llround(-double(last.difference) / slope) : 0;
    if (step * direction <= 0) step = direction;
    const std::int64_t next = last.amount + step;
    if (!below || !above || (runs < 12 && next > below->amount && next < above->amount)) return next;
    return below->amount + (above->amount - below->amount) / 2;
}

}  // namespace

FoundAmount FindAmount(double start, int decimals, const std::function<Probe(double amount)>& calculate) {
    const double units = std::pow(10, decimals);
    const auto pointAt = [&](std::int64_t amount) {
        const Probe probe = calculate(double(amount) / units);
        return Point{amount, std::llround(probe.difference * units), probe.slope};
    };
    const auto found = [&](const Point& point, int runs, bool hasInfluence) {
        return FoundAmount{double(point.amount) / units, double(point.difference) / units, runs, hasInfluence};
    };
    std::optional<Point> below, above, previous;
    Point last = pointAt(std::llround(start * units));
    Point best = last;
    int runs = 1;
    for (; last.difference != 0 && runs < MaxRuns; ++runs) {
        NarrowRange(below, above, last);
        if (below && above && above->amount - below->amount == 1) break;
        const std::int64_t next = NextAmount(last, previous, below, above, runs);
        previous = last;
        last = pointAt(next);
        if (std::abs(last.difference) < std::abs(best.difference)) best = last;
        // A step of at least a hundred units has changed nothing, so the amount has no influence on the result.
        if (last.difference == previous->difference && std::abs(last.amount - previous->amount) >= 100)
            return found(best, runs + 1, false);
    }
    return found(best, runs, true);
}
