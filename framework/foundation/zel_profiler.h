#pragma once

#include <QFile>
#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include "platform/runtime/text.h"

// What was measured for one section. Durations are nanoseconds, memory is bytes.
struct TZelProfileItem {
    void Start();
    void Stop();
    bool IsRunning() const { return nestingDepth > 0; }
    double Average() const { return Count ? double(Total) / double(Count) : 0; }

    bool CalcMemo = false;
    qint64 Count = 0;  // inner pairs count, but are timed with the outer one
    qint64 Total = 0;
    qint64 MinDuration = 0, MinIndex = 0;
    qint64 MaxDuration = 0, MaxIndex = 0;
    double LastMemory = 0, SumOfTotalMemory = 0;

    int nestingDepth = 0;
    qint64 startTime = 0, memoryAtStart = 0;
};

// Measures named sections of the framework, in any thread, when the settings GENEL/ZELPROFILER or
// GENEL/ZELPROFILER_SNAPSHOT or the switch PROFILER ask for it. Results go to a file in the user's data folder, or with
// the switch to the profiler application.
class TZelProfiler {
public:
    explicit TZelProfiler(bool PDisable = false, bool UseZelOpenX = false);

    // The one of the process, from the start of a module to its end; null while it is switched off.
    static void StartInstance();
    static void SaveInstance();
    static void EndInstance();  // names the sections that never ended, and saves
    static bool IsOn() { return on_.load(std::memory_order_relaxed); }
    static std::shared_ptr<TZelProfiler> Instance();

    void Start(const QString& Key, bool CalcMemo = false);
    void Stop(const QString& PItemDescription);
    void SaveResults() const;
    void ShowResults() const;
    // Lines as the results file has them, the first being its titles.
    void SendCizelgelemeInfo(const QStringList& AData) const;

private:
    QString ResultsAsCsv() const;
    QString ResultsAsJson() const;
    void SaveResultsForSnapShot();
    void Trace(const QString& line) const;

    static inline std::atomic<bool> on_ = false;

    bool usesApplication_;
    bool active_ = false;
    bool writesTrace_ = false;
    int snapShotSeconds_ = -1;  // none are taken
    int snapShotCount_ = 0;
    qint64 creationTime_ = 0;
    QFile snapShotFile_;
    mutable std::recursive_mutex mutex_;
    std::map<QString, TZelProfileItem> items_;
};

// Measures the block that it stands in. While the profiler is off that is the test of one flag.
class ProfiledSection {
public:
    explicit ProfiledSection(QStringView key) : key_(key) {
        if (TZelProfiler::IsOn()) Begin();
    }
    ~ProfiledSection() {
        if (profiler_) End();
    }
    ProfiledSection(const ProfiledSection&) = delete;
    ProfiledSection& operator=(const ProfiledSection&) = delete;

private:
    void Begin();
    void End() noexcept;

    QStringView key_;
    std::shared_ptr<TZelProfiler> profiler_;
};

// Counts that a place was passed.
inline void ProfilerMark(QStringView description) { const ProfiledSection mark(description); }
