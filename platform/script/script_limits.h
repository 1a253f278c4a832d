#pragma once

#include <atomic>
#include <chrono>

#include "platform/runtime/exceptions.h"

// Limits of time and memory, so that a runaway script can't block the clerk's computer.

constexpr int MaxScriptLength = 1 << 21;  // letters
constexpr int MaxTextLength = 1 << 25;
constexpr int MaxElements = 1 << 22;
constexpr int MaxDimensions = 60;

// Call these before making a text or an array of that size. They raise error 14 or 7 if it is too large.
void CheckTextLength(qsizetype length);
void CheckElementCount(qsizetype count);

// Ends a run that has used up its time or memory. A script can't catch it with On Error.
class EScriptStopped : public Exception {
public:
    using Exception::Exception;
    QString ClassName() const override { return u"EScriptStopped"_s; }

    int Line = 0;  // of the statement that was running
    int Column = 0;
};

// Checks how much time and memory the runs of one script use. Works in one thread only.
class ScriptWatch {
public:
    std::chrono::milliseconds TimeLimit{0};  // of the next run; 0 for none

    // A single instruction may take long, with a large text or a slow query, so the clock is read often.
    void Step() {
        if (--stepsUntilCheck_ < 0) Check();
    }
    // Raises EScriptStopped once a limit is exceeded, and then again at each step until the run ends.
    void Check();
    std::chrono::steady_clock::time_point Deadline() const;  // the earliest of this script and its callers

    // Marks a run of a script. Runs of the same script that begin meanwhile belong to it and share its limits.
    class Run {
    public:
        explicit Run(ScriptWatch& watch);
        ~Run();
        Run(const Run&) = delete;
        Run& operator=(const Run&) = delete;

    private:
        ScriptWatch& watch_;
        ScriptWatch* previousWatch_;
    };

    // Excludes the time that the user takes to answer a question from the script's time limit.
    class Waiting {
    public:
        Waiting();  // for the script that runs in this thread, if any
        explicit Waiting(ScriptWatch& watch) : watch_(&watch) {}
        ~Waiting();
        Waiting(const Waiting&) = delete;
        Waiting& operator=(const Waiting&) = delete;

    private:
        ScriptWatch* watch_;
        std::chrono::steady_clock::time_point since_ = std::chrono::steady_clock::now();
    };

private:
    using Clock = std::chrono::steady_clock;

    void Begin(ScriptWatch* outerWatch);
    bool IsPastDeadline(Clock::time_point now) const;
    bool UsesTooMuchMemory(Clock::time_point now);

    int runs_ = 0;
    int stepsUntilCheck_ = 0;
    Clock::time_point deadline_;
    Clock::time_point nextMemoryCheck_;
    qint64 memoryAtStart_ = 0;
    int loopLevel_ = 0;
    ScriptWatch* caller_ = nullptr;  // the watch of the script that runs this one
    QString stoppedBecause_;
};

// Call one of these regularly in code that works long for the script running in this thread. Without a script they do
// nothing.
void CountScriptStep();
void CheckScriptLimits();
// Returns when the running script must end, for calls that can't check the limits on their way. Without a time limit
// this is the last moment that the clock knows.
std::chrono::steady_clock::time_point ScriptDeadline();
