/*
 * Collects calls, time and memory for each named section and writes them as CSV or JSON. A
 * ProfiledSection fetches the shared instance, calls Start on it and later Stop on the same
 * object, so a section that outlives EndInstance still finishes its measurement. The items are in
 * a map under a recursive mutex, and Stop may write a snapshot while it holds that mutex. Only
 * sections that begin after StartInstance are measured.
 */
#include "framework/foundation/zel_profiler.h"

#include <QDir>

#include "framework/foundation/command_switches.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/profiler_client.h"
#include "framework/foundation/settings.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/variant.h"
#include "platform/services/json.h"
#include "platform/services/text_file.h"

namespace {

constexpr double TicksPerMillisecond = 1e6;
constexpr double BytesPerMegabyte = 1024 * 1024;
constexpr int DefaultSnapShotSeconds = 30;
const QString Group = u"GENEL"_s;
const QString LineEnd = u"\r\n"_s;

struct Column {
    const char* title;
    const char* member;
    bool isText = false;
};
// The order must match that of ValuesOf, since JsonOf pairs titles and values by position.
constexpr Column Columns[] = {{"Description", "Description", true},
                              {"Count", "Count"},
                              {"Total Ticks", "Total_Ticks"},
                              {"Total Milis", "Total_Milis"},
                              {"Total Friendly", "Total_Friendly", true},
                              {"Last Mem. Usage (MB)", "LastMemUsage"},
                              {"Total Mem. Usage (MB)", "TotalMemUsage"},
                              {"Avg Mem. Usage (MB)", "AvgMemUsage"},
                              {"Min Ticks", "Min_Ticks"},
                              {"Min Milis", "Min_Milis"},
                              {"Min Index", "Min_Index"},
                              {"Max Ticks", "Max_Ticks"},
                              {"Max Milis", "Max_Milis"},
                              {"Max Index", "Max_Index"},
                              {"Avg Ticks", "Avg_Ticks"},
                              {"Avg Milis", "Avg_Milis"}};

// For example, 3,723,045 ms gives 01:02:03.0045. The hours are taken modulo 24.
QString FormatDuration(qint64 ticks) {
    const auto all = int(double(ticks) / TicksPerMillisecond);
    return QString::asprintf("%.2d:%.2d:%.2d.%.4d", all / 3600000 % 24, all / 60000 % 60, all / 1000 % 60, all % 1000);
}

QStringList ValuesOf(const QString& key, const TZelProfileItem& item) {
    const auto whole = [](qint64 value) { return QString::number(value); };
    const auto millis = [](double ticks) { return Variant(ticks / TicksPerMillisecond).ToText(); };
    const auto megabytes = [](double bytes) { return Variant(bytes / BytesPerMegabyte).ToText(); };
    return {key,
            whole(item.Count),
            whole(item.Total),
            millis(double(item.Total)),
            FormatDuration(item.Total),
            megabytes(item.LastMemory),
            megabytes(item.SumOfTotalMemory),
            megabytes(item.Count ? item.SumOfTotalMemory / double(item.Count) : 0),
            whole(item.MinDuration),
            millis(double(item.MinDuration)),
            whole(item.MinIndex),
            whole(item.MaxDuration),
            millis(double(item.MaxDuration)),
            whole(item.MaxIndex),
            Variant(item.Average()).ToText(),
            millis(item.Average())};
}

QString JsonOf(const std::vector<QStringList>& rows) {
    Json items = Json::array();
    for (const QStringList& row : rows) {
        Json& item = items.emplace_back();
        // Cells that a short row lacks are read as empty text, and a number that can't be parsed
        // becomes 0.
        for (qsizetype i = 0; const Column& column : Columns) {
            const QString value = row.value(i++);
            item[column.member] = column.isText ? Json(value) : Json(ParseFloat(value).value_or(0));
        }
    }
    return JsonText({{"ZelProfileItem", items}});
}

// The name is exact to the second, so files of one kind are kept apart only when they are made in
// different seconds.
QString NewFileName(const QString& kind) {
    constexpr int localApplicationData = 28;
    const QDir folder(GetSpecialFolder(localApplicationData));
    folder.mkpath(u"."_s);
    return folder.filePath(u"ZelProfiler_"_s + kind + FormatDateTime(u"yyyymmdd_hhnnss"_s, Now()) + u".csv"_s);
}

std::mutex instanceMutex;
std::shared_ptr<TZelProfiler> instance;

}  // namespace

// --- Measured items ---

void TZelProfileItem::Start() {
    // Only the outermost Start sets the clock. The depth belongs to the key and not to a thread:
    // if one thread runs the section from 0 to 20 and another from 10 to 30, this is one duration
    // of 30.
    if (nestingDepth++ > 0) return;
    if (CalcMemo) memoryAtStart = AllocatedMemory();
    // Read last, so that the memory query is not part of the measured time. Stop reads the clock
    // first for the same reason.
    startTime = PerformanceCounter();
}

void TZelProfileItem::Stop() {
    ++Count;
    // A Stop without a Start is counted but not timed, and the depth never falls below 0.
    if (nestingDepth == 0 || --nestingDepth > 0) return;
    const qint64 duration = PerformanceCounter() - startTime;
    Total += duration;
    if (CalcMemo) SumOfTotalMemory += LastMemory = double(AllocatedMemory() - memoryAtStart);
    // Index 0 means that nothing was timed yet, since Count is at least 1 here. The index is the
    // value of Count at the extreme call.
    if (MinIndex == 0 || duration < MinDuration) std::tie(MinDuration, MinIndex) = std::pair(duration, Count);
    if (MaxIndex == 0 || duration > MaxDuration) std::tie(MaxDuration, MaxIndex) = std::pair(duration, Count);
}

// --- The profiler ---

TZelProfiler::TZelProfiler(bool PDisable, bool UseZelOpenX) : usesApplication_(IsProfilerSwitch()) {
    // With UseZelOpenX no setting is read, so only the command switch can turn the profiler on.
    const auto isSet = [&](const QString& key) { return !UseZelOpenX && ReadPrgParamFlag(Group, key); };
    const QString snapShotKey = u"ZELPROFILER_SNAPSHOT"_s;
    const bool takesSnapShots = usesApplication_ || isSet(snapShotKey);
    active_ = !PDisable && (takesSnapShots || isSet(u"ZELPROFILER"_s));
    if (!active_) return;
    writesTrace_ = IsDebugMode();
    creationTime_ = TickCount();
    if (!takesSnapShots) return;
    const QString interval = isSet(snapShotKey) ? ReadPrgParamText(Group, snapShotKey) : QString();
    // An interval that can't be parsed becomes 30 seconds. A negative one becomes 0, which makes
    // each Stop write a snapshot, because -1 stands for no snapshots.
    snapShotSeconds_ = std::max(int(ParseInt(interval).value_or(DefaultSnapShotSeconds)), 0);
    if (usesApplication_) return;
    snapShotFile_.setFileName(NewFileName(u"SnapShot_"_s));
    if (!snapShotFile_.open(QIODevice::WriteOnly)) throw EStreamError(snapShotFile_.errorString());
}

void TZelProfiler::StartInstance() {
    if (IsOn()) return;
    if (IsProfilerSwitch() && !SendToProfiler)
        SendToProfiler = [](const DebugRecord& record) { TZelvarProfilerClient::Instance().SendProfilerData(record); };
    auto profiler = std::make_shared<TZelProfiler>();
    if (!profiler->active_) return;
    const std::lock_guard lock(instanceMutex);
    instance = std::move(profiler);
    // The flag is only a quick test. Begin takes the lock and checks for null, so a thread that
    // reads an old value does no harm.
    on_ = true;
}

std::shared_ptr<TZelProfiler> TZelProfiler::Instance() {
    const std::lock_guard lock(instanceMutex);
    return instance;
}

void TZelProfiler::SaveInstance() {
    if (const auto profiler = Instance()) profiler->SaveResults();
}

void TZelProfiler::EndInstance() {
    const std::shared_ptr<TZelProfiler> profiler = Instance();
    if (!profiler) return;
    QString running;
    {
        // Both locks are taken together, which avoids a deadlock, and no Start or Stop can change
        // the items during the loop.
        const std::scoped_lock lock(instanceMutex, profiler->mutex_);
        on_ = false;
        instance.reset();
        for (const auto& [key, item] : profiler->items_)
            if (item.IsRunning()) running += key + LineEnd;
    }
    // The locks must be released by now: other threads would wait for the message box, and
    // SaveResults calls Instance, which locks instanceMutex again.
    if (!running.isEmpty()) ShowMessageBox(u"Sonlanmayan prosedürler: \r\n"_s + running, InformationMessage);
    profiler->SaveResults();
}

void TZelProfiler::Start(const QString& Key, bool CalcMemo) {
    if (!active_) return;
    const bool countsMemory = CalcMemo && ReadPrgParamFlag(Group, u"ZELPROFILER_MEM"_s);
    // Traced before the clock starts, as Stop traces after it has stopped, so the output does not
    // add to the section's own time.
    Trace(u"START "_s + Key);
    const std::lock_guard lock(mutex_);
    // An existing item is kept, so the first Start of a key decides whether its memory is
    // measured.
    items_.try_emplace(Key, TZelProfileItem{.CalcMemo = countsMemory}).first->second.Start();
}

void TZelProfiler::Stop(const QString& PItemDescription) {
    const std::lock_guard lock(mutex_);
    const auto item = items_.find(PItemDescription);
    if (item == items_.end()) return;
    item->second.Stop();
    Trace(u"STOP "_s + PItemDescription);
    // With 30 seconds and two snapshots taken, the next is due 90,000 ms after creation. Nothing
    // is written between calls of Stop, so after a quiet 100 seconds the next three calls write
    // one each.
    if (snapShotSeconds_ < 0 || qint64(snapShotCount_ + 1) * snapShotSeconds_ * 1000 > TickCount() - creationTime_)
        return;
    // Raised before the write, so a failed snapshot is not tried again until the next one is due.
    ++snapShotCount_;
    // The mutex is still held and the results functions lock it again, which is why it is
    // recursive.
    SaveResultsForSnapShot();
}

void TZelProfiler::Trace(const QString& line) const {
    if (!writesTrace_) return;
    const QString time = FormatDateTime(ProcessFormat().longTimeFormat, Now());
    WriteDebuggerLine(u"[SANAYI ZELPROFILER] "_s + time + u' ' + line + LineEnd);
}

// --- Results ---

QString TZelProfiler::ResultsAsCsv() const {
    QStringList titles;
    for (const Column& column : Columns) titles.append(QString::fromLatin1(column.title));
    QString text = titles.join(u';') + LineEnd;
    const std::lock_guard lock(mutex_);
    for (const auto& [key, item] : items_) text += ValuesOf(key, item).join(u';') + LineEnd;
    return text;
}

QString TZelProfiler::ResultsAsJson() const {
    std::vector<QStringList> rows;
    const std::lock_guard lock(mutex_);
    for (const auto& [key, item] : items_) rows.push_back(ValuesOf(key, item));
    return JsonOf(rows);
}

void TZelProfiler::SaveResults() const {
    if (!active_) return;
    if (usesApplication_) return WriteDebugInfo(u"ZELPROFILER"_s, ResultsAsJson());
    // SaveInstance gets the "Instance_" name. EndInstance has already reset the instance, so its
    // file goes without it.
    WriteTextFile(NewFileName(Instance().get() == this ? u"Instance_"_s : QString()), ResultsAsCsv() + LineEnd);
}

void TZelProfiler::SaveResultsForSnapShot() {
    if (usesApplication_) return WriteDebugInfo(u"ZELPROFILER_SNAPHOT"_s, ResultsAsJson());
    // The file stays open, so each snapshot adds a full table with its titles, and an empty line
    // parts it from the next.
    const QByteArray text = Encode(ResultsAsCsv() + LineEnd);
    if (snapShotFile_.write(text) != text.size() || !snapShotFile_.flush())
        throw EStreamError(snapShotFile_.errorString());
}

void TZelProfiler::ShowResults() const {
    if (active_) ShowMessageBox(usesApplication_ ? ResultsAsJson() : ResultsAsCsv(), InformationMessage);
}

void TZelProfiler::SendCizelgelemeInfo(const QStringList& AData) const {
    // The first line holds the titles, so fewer than two lines mean that there is nothing to send.
    if (!usesApplication_ || AData.size() < 2) return;
    std::vector<QStringList> rows;
    for (const QString& line : AData.sliced(1)) rows.push_back(line.split(u';'));
    WriteDebugInfo(u"ZELPROFILER_CIZELGELEME"_s, JsonOf(rows));
}

// --- Profiled sections ---

void ProfiledSection::Begin() {
    profiler_ = TZelProfiler::Instance();
    // key_ is only a view, so the caller's text must live until End reads it again.
    if (profiler_) profiler_->Start(key_.toString());
}

// A snapshot that can't be written must not stop the work that is measured, so errors are only logged.
void ProfiledSection::End() noexcept {
    try {
        profiler_->Stop(key_.toString());
    } catch (const Exception& error) {
        qWarning("Profiler: %s", error.what());
    }
}
