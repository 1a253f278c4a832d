#pragma once

#include <QFile>
#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include "platform/runtime/text.h"

// The measurements of one section. Durations are in nanoseconds, memory is in bytes.
struct TZelProfileItem {
    void Start();
    void Stop();
    bool IsRunning() const { return nestingDepth > 0; }
    double Average() const { return Count ? double(Total) / double(Count) : 0; }

    bool CalcMemo = false;
    qint64 Count = 0;  // nested calls count, too, but only the outer one is timed
    qint64 Total = 0;
    qint64 MinDuration = 0, MinIndex = 0;
    qint64 MaxDuration = 0, MaxIndex = 0;
    double LastMemory = 0, SumOfTotalMemory = 0;

    int nestingDepth = 0;
    qint64 startTime = 0, memoryAtStart = 0;
};

// Measures named sections of the framework, in any thread. It is on when the setting GENEL/ZELPROFILER or
// GENEL/ZELPROFILER_SNAPSHOT or the switch PROFILER is set. Results go to a file in the user's data folder, or with the
// switch to the profiler application.
class TZelProfiler {
public:
    explicit TZelProfiler(bool PDisable = false, bool UseZelOpenX = false);

    // The profiler of this process, from the start of a module to its end. It is null while profiling is switched off.
    static void StartInstance();
    static void SaveInstance();
    static void EndInstance();  // shows which sections never ended, and saves the results
    static bool IsOn() { return on_.load(std::memory_order_relaxed); }
    static std::shared_ptr<TZelProfiler> Instance();

    void Start(const QString& Key, bool CalcMemo = false);
    void Stop(const QString& PItemDescription);
    void SaveResults() const;
    void ShowResults() const;
    // `AData` has lines like the results file, with the titles first.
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
    int snapShotSeconds_ = -1;  // -1: it takes no snapshots
    int snapShotCount_ = 0;
    qint64 creationTime_ = 0;
    QFile snapShotFile_;
    mutable std::recursive_mutex mutex_;
    std::map<QString, TZelProfileItem> items_;
};

// Measures the block in which it is declared. While the profiler is off, it only tests one flag.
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

// Counts how often the program passes this place.
inline void ProfilerMark(QStringView description) { const ProfiledSection mark(description); }
