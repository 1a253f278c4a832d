/*
 * Gives the current local time as a day number with a fraction, or the moment that a FrozenClock
 * has set.
 */
#include "platform/runtime/clock.h"

#include <QDateTime>
#include <atomic>
#include <cmath>
#include <limits>

namespace {
// NaN means that no moment is set and the real clock counts.
std::atomic<double> frozenMoment = std::numeric_limits<double>::quiet_NaN();
}

TDateTime Now() {
    const double moment = frozenMoment;
    if (!std::isnan(moment)) return moment;
    const QDateTime now = QDateTime::currentDateTime();
    return double(now.date().toJulianDay() - 2415019) + now.time().msecsSinceStartOfDay() / 86400000.0;
}

TDateTime Today() { return std::floor(Now()); }

FrozenClock::FrozenClock(TDateTime moment) : previousMoment_(frozenMoment.exchange(moment)) {}
FrozenClock::~FrozenClock() { frozenMoment = previousMoment_; }
