#pragma once

#include <atomic>
#include <chrono>

#include "platform/runtime/exceptions.h"

// What keeps a runaway script from taking the clerk's machine with it.

constexpr int MaxScriptLength = 1 << 21;  // letters
constexpr int MaxTextLength = 1 << 25;
constexpr int MaxElements = 1 << 22;
constexpr int MaxDimensions = 60;

// Before a text or an array of that size is made. They raise 14 and 7.
void CheckTextLength(qsizetype length);
void CheckElementCount(qsizetype count);

// A run has used up its time or its memory, or somebody has cancelled it. No On Error holds it up.
class EScriptStopped : public Exception {
public:
    using Exception::Exception;
    QString ClassName() const override { return u"EScriptStopped"_s; }

    int Line = 0;  // of the statement that ran
    int Column = 0;
};

// Watches over the runs of one script. Used in one thread.
class ScriptWatch {
public:
    std::chrono::milliseconds TimeLimit{0};  // of the next run; 0 for none

    // A single instruction may take long, with a large text or a slow query, so the clock is read often.
    void Step() {
        if (--stepsUntilCheck_ < 0) Check();
    }
    // Raises EScriptStopped; once it has, it does so at each step until the run is over.
    void Check();
    std::chrono::steady_clock::time_point Deadline() const;  // also of the scripts around this one

    // All that happens while the outermost of these exists is one run.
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

    // The time that a person takes to answer is not the script's.
    class Waiting {
    public:
        Waiting();  // of the script that runs in this thread, if any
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
    int stepsUntilCheck_ = 0;  // steps until the clock is read
    Clock::time_point deadline_;
    Clock::time_point nextMemoryCheck_;
    qint64 memoryAtStart_ = 0;
    int loopLevel_ = 0;
    ScriptWatch* caller_ = nullptr;  // of the script that runs this one
    QString stoppedBecause_;
};

// For whatever works long on behalf of the script that runs in this thread. Without one they do nothing.
void CountScriptStep();
void CheckScriptLimits();
// When it must be over, for what cannot ask in between; the clock's last moment without a limit.
std::chrono::steady_clock::time_point ScriptDeadline();
