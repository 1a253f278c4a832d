#include "platform/script/script_limits.h"

#include <QThread>

#include "platform/runtime/machine.h"
#include "platform/script/script_error.h"

namespace {

using namespace std::chrono_literals;

constexpr int StepsPerCheck = 50;
constexpr qsizetype LargeSize = 1 << 20;        // before making a larger text or array, the script's limits are checked
constexpr qint64 MaxMemoryGrowth = 1LL << 30;   // bytes by which the process may grow during a run
constexpr auto MemoryCheckInterval = 20ms;      // a typical formula ends before the first check
constexpr auto TimeCountedPerQuestion = 100ms;  // so that an endless loop of questions reaches the time limit, too

thread_local ScriptWatch* currentWatch = nullptr;

qint64 ReadMemoryUse() {
    try {
        return ProcessMemory();
    } catch (const EOSError&) {
        return 0;  // formulas also run where the system can't tell the memory use
    }
}

}  // namespace

void CheckTextLength(qsizetype length) {
    if (length > MaxTextLength) RaiseFault(ScriptFault::OutOfStringSpace);
    if (length > LargeSize) CheckScriptLimits();
}

void CheckElementCount(qsizetype count) {
    if (count > MaxElements) RaiseFault(ScriptFault::OutOfMemory);
    if (count > LargeSize) CheckScriptLimits();
}

void CountScriptStep() {
    if (currentWatch) currentWatch->Step();
}

void CheckScriptLimits() {
    if (currentWatch) currentWatch->Check();
}

std::chrono::steady_clock::time_point ScriptDeadline() {
    return currentWatch ? currentWatch->Deadline() : std::chrono::steady_clock::time_point::max();
}

ScriptWatch::Run::Run(ScriptWatch& watch) : watch_(watch), previousWatch_(currentWatch) {
    if (watch.runs_++ == 0) watch.Begin(previousWatch_);
    currentWatch = &watch;
}

ScriptWatch::Run::~Run() {
    --watch_.runs_;
    currentWatch = previousWatch_;
}

ScriptWatch::Waiting::Waiting() : watch_(currentWatch) {}

ScriptWatch::Waiting::~Waiting() {
    const Clock::duration timeNotCounted = Clock::now() - since_ - TimeCountedPerQuestion;
    for (ScriptWatch* watch = watch_; watch && timeNotCounted > 0s; watch = watch->caller_)
        if (watch->deadline_ != Clock::time_point::max()) watch->deadline_ += timeNotCounted;
}

void ScriptWatch::Begin(ScriptWatch* outerWatch) {
    const Clock::time_point now = Clock::now();
    deadline_ = TimeLimit > 0ms ? now + TimeLimit : Clock::time_point::max();
    nextMemoryCheck_ = now + MemoryCheckInterval;
    memoryAtStart_ = 0;
    stepsUntilCheck_ = StepsPerCheck;
    stoppedBecause_.clear();
    // A script that is run by another one must also end by the other's deadline. This doesn't apply to a script that
    // the user starts in a window which the other script has opened.
    loopLevel_ = QThread::currentThread()->loopLevel();
    caller_ = outerWatch && outerWatch->loopLevel_ == loopLevel_ ? outerWatch : nullptr;
}

void ScriptWatch::Check() {
    if (stoppedBecause_.isEmpty()) {
        const Clock::time_point now = Clock::now();
        if (IsPastDeadline(now))
            stoppedBecause_ = u"Script execution was stopped"_s;
        else if (UsesTooMuchMemory(now))
            stoppedBecause_ = ScriptErrorText(int(ScriptFault::OutOfMemory));
    }
    stepsUntilCheck_ = stoppedBecause_.isEmpty() ? StepsPerCheck : 0;
    if (!stoppedBecause_.isEmpty()) throw EScriptStopped(stoppedBecause_);
}

ScriptWatch::Clock::time_point ScriptWatch::Deadline() const {
    return caller_ ? std::min(deadline_, caller_->Deadline()) : deadline_;
}

bool ScriptWatch::IsPastDeadline(Clock::time_point now) const {
    return now > deadline_ || (caller_ && caller_->IsPastDeadline(now));
}

bool ScriptWatch::UsesTooMuchMemory(Clock::time_point now) {
    if (now < nextMemoryCheck_) return false;
    nextMemoryCheck_ = now + MemoryCheckInterval;
    const qint64 held = ReadMemoryUse();
    if (memoryAtStart_ == 0) memoryAtStart_ = held;
    return held - memoryAtStart_ > MaxMemoryGrowth;
}
