#include "platform/runtime/clock.h"

#include <QDateTime>
#include <atomic>
#include <cmath>
#include <limits>

namespace {
std::atomic<double> frozen = std::numeric_limits<double>::quiet_NaN();
}

TDateTime Now() {
    const double moment = frozen;
    if (!std::isnan(moment)) return moment;
    const QDateTime now = QDateTime::currentDateTime();
    return double(now.date().toJulianDay() - 2415019) + now.time().msecsSinceStartOfDay() / 86400000.0;
}

TDateTime Today() { return std::floor(Now()); }

FrozenClock::FrozenClock(TDateTime moment) : before_(frozen.exchange(moment)) {}
FrozenClock::~FrozenClock() { frozen = before_; }
