#pragma once

#include <chrono>

#include "platform/runtime/text.h"

// Measures how long something takes. The elapsed time is valid only after Stop().
class TStopWatch {
public:
    explicit TStopWatch(bool startOnCreate = false) {
        if (startOnCreate) Start();
    }

    void Start();
    void Stop();
    void Reset() { start_ = stop_ = {}; }

    static constexpr bool IsHighResolution() { return true; }
    bool IsRunning() const { return running_; }
    qint64 ElapsedTicks() const { return (stop_ - start_).count(); }
    qint64 ElapsedMiliseconds() const;
    QString Elapsed() const { return QString::number(ElapsedMiliseconds()) + u" ms"_s; }

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point start_, stop_;
    bool running_ = false;
};
