#include "framework/controls/stop_watch.h"

void TStopWatch::Start() {
    start_ = Clock::now();
    running_ = true;
}

void TStopWatch::Stop() {
    stop_ = Clock::now();
    running_ = false;
}

qint64 TStopWatch::ElapsedMiliseconds() const {
    return std::chrono::duration_cast<std::chrono::milliseconds>(stop_ - start_).count();
}
