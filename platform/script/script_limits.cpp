#include "platform/script/script_limits.h"

#include <QThread>

#include "platform/runtime/machine.h"
#include "platform/script/script_error.h"

namespace {

using namespace std::chrono_literals;

constexpr int Patience = 50;
constexpr qsizetype Large = 1 << 20;      // from here on making a text or an array is worth a look at the limits
constexpr qint64 MostMemory = 1LL << 30;  // bytes by which the process may grow during a run
constexpr auto WeighingInterval = 20ms;   // a formula is over long before it is weighed for the first time
constexpr auto CostOfQuestion = 100ms;    // so that a loop of questions has its end as well

thread_local ScriptWatch* currentWatch = nullptr;

qint64 HeldMemory() {
    try {
        return ProcessMemory();
    } catch (const EOSError&) {
        return 0;  // a system that does not tell is no reason to refuse a formula
    }
}

}  // namespace

void CheckTextLength(qsizetype length) {
    if (length > LongestText) RaiseFault(ScriptFault::OutOfStringSpace);
    if (length > Large) CheckScriptLimits();
}

void CheckElementCount(qsizetype count) {
    if (count > MostElements) RaiseFault(ScriptFault::OutOfMemory);
    if (count > Large) CheckScriptLimits();
}

void ScriptStep() {
    if (currentWatch) currentWatch->Step();
}

void CheckScriptLimits() {
    if (currentWatch) currentWatch->Check();
}

std::chrono::steady_clock::time_point ScriptDeadline() {
    return currentWatch ? currentWatch->Deadline() : std::chrono::steady_clock::time_point::max();
}

ScriptWatch::Run::Run(ScriptWatch& watch) : watch_(watch), before_(currentWatch) {
    if (watch.runs_++ == 0) watch.Begin(before_);
    currentWatch = &watch;
}

ScriptWatch::Run::~Run() {
    --watch_.runs_;
    currentWatch = before_;
}

ScriptWatch::Waiting::Waiting() : watch_(currentWatch) {}

ScriptWatch::Waiting::~Waiting() {
    const Clock::duration spared = Clock::now() - since_ - CostOfQuestion;
    for (ScriptWatch* watch = watch_; watch && spared > 0s; watch = watch->caller_)
        if (watch->deadline_ != Clock::time_point::max()) watch->deadline_ += spared;
}

void ScriptWatch::Begin(ScriptWatch* around) {
    const Clock::time_point now = Clock::now();
    deadline_ = TimeLimit > 0ms ? now + TimeLimit : Clock::time_point::max();
    nextWeighing_ = now + WeighingInterval;
    memoryAtStart_ = 0;
    patience_ = Patience;
    stoppedBecause_.clear();
    // A script gains no time by running another. What a person starts in a window that it has opened is not its doing.
    loopLevel_ = QThread::currentThread()->loopLevel();
    caller_ = around && around->loopLevel_ == loopLevel_ ? around : nullptr;
}

void ScriptWatch::Check() {
    if (stoppedBecause_.isEmpty()) {
        const Clock::time_point now = Clock::now();
        if (IsOver(now))
            stoppedBecause_ = u"Script execution was stopped"_s;
        else if (HoldsTooMuch(now))
            stoppedBecause_ = ScriptErrorText(int(ScriptFault::OutOfMemory));
    }
    patience_ = stoppedBecause_.isEmpty() ? Patience : 0;
    if (!stoppedBecause_.isEmpty()) throw EScriptStopped(stoppedBecause_);
}

ScriptWatch::Clock::time_point ScriptWatch::Deadline() const {
    return caller_ ? std::min(deadline_, caller_->Deadline()) : deadline_;
}

bool ScriptWatch::IsOver(Clock::time_point now) const { return now > deadline_ || (caller_ && caller_->IsOver(now)); }

bool ScriptWatch::HoldsTooMuch(Clock::time_point now) {
    if (now < nextWeighing_) return false;
    nextWeighing_ = now + WeighingInterval;
    const qint64 held = HeldMemory();
    if (memoryAtStart_ == 0) memoryAtStart_ = held;
    return held - memoryAtStart_ > MostMemory;
}
