#pragma once

#include "platform/components/component.h"

// Fires every Interval milliseconds while it is enabled. Missed ticks are not made up for.
class TTimer : public TComponent {
    Q_OBJECT
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(int Interval READ Interval WRITE SetInterval)
    Q_PROPERTY(TNotifyEvent OnTimer MEMBER OnTimer)

public:
    explicit TTimer(TComponent* owner = nullptr);

    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    int Interval() const { return interval_; }
    void SetInterval(int milliseconds);  // with 0 the timer never fires

    TNotifyEvent OnTimer;

protected:
    void timerEvent(QTimerEvent*) override;

private:
    void Restart();

    bool enabled_ = true;
    int interval_ = 1000;
    int id_ = 0;
};
