/*
 * Keeps one Qt timer in step with Enabled and Interval: a real change goes through Restart, so the
 * wait begins anew, while setting the same value again doesn't disturb it.
 */
#include "platform/components/timer.h"

#include "platform/components/guarded.h"

namespace {
const ClassRegistration<TTimer> registration;
}

TTimer::TTimer(TComponent* owner) : TComponent(owner) { Restart(); }

void TTimer::SetEnabled(bool enabled) {
    if (enabled == enabled_) return;
    enabled_ = enabled;
    Restart();
}

void TTimer::SetInterval(int milliseconds) {
    if (milliseconds == interval_) return;
    interval_ = milliseconds;
    Restart();
}

void TTimer::Restart() {
    if (id_) killTimer(id_);
    // 0 means that no timer runs.
    id_ = enabled_ && interval_ > 0 ? startTimer(interval_) : 0;
}

void TTimer::timerEvent(QTimerEvent*) {
    Guarded([this] { OnTimer(this); });
}

#include "moc_timer.cpp"
