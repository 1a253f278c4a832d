/*
 * Builds a report in a worker thread and passes the steps that touch the form to the window
 * thread. Synchronize waits for its step, while RunLater collects steps for a batch; Synchronize
 * runs the collected ones first, which keeps the order of the calls. Building, finishing and
 * freeing are guarded one by one, so an error in one doesn't skip the next. Live threads are
 * listed by form handle, and the step queued at the end of a thread uses that list to see whether
 * the thread still exists.
 */
#include "framework/reports/rapor_thread.h"

#include <QFile>
#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/forms/host_messages.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/runtime/handles.h"

namespace {

// Steps run in batches of this size, or after this time. A batch blocks the window only for a few milliseconds, and the
// user can watch a slow report grow.
constexpr size_t StepsPerBatch = 250;
constexpr int MaxBatchDelayMs = 100;

constexpr int DoneText = -833, ElapsedText = -786;

// Has no lock. Threads enter it in their constructor and leave it in their destructor, so both
// must run in the window thread.
std::vector<TRaporThread*> runningThreads;

}  // namespace

TRaporThread* FindRaporThread(qint32 formHandle) {
    const auto found = std::ranges::find(runningThreads, formHandle, &TRaporThread::ShChdHandle);
    return found == runningThreads.end() ? nullptr : *found;
}

int RunningRaporThreads() { return int(runningThreads.size()); }

TRaporThread::TRaporThread(TRaporForm& RpFrm) : RapFrm(&RpFrm), ShChdHandle(HandleOf(&RpFrm)) {
    sinceStart_.start();
    sinceSteps_.start();
    RapFrm->OnModifyColumns = [this] { ModifyColumns(); };
    runningThreads.push_back(this);
}

TRaporThread::~TRaporThread() {
    std::erase(runningThreads, this);
    // The callback holds a plain pointer to this thread, and the form can outlive it.
    RapFrm->OnModifyColumns = nullptr;
    RapFrm->OnNewSheet = nullptr;
}

bool TRaporThread::StopAndFree() {
    // A second call that arrives while the first is still deleting finds the flag set and returns
    // false, so the thread isn't deleted twice.
    if (std::exchange(stopping_, true)) return false;
    delete this;
    return true;
}

// The thread is freed in the window thread only, so that the form and the thread itself can't both free it.
void TRaporThread::DoTerminate() {
    TCoreThread::DoTerminate();
    // Captures the handle instead of the thread, because StopAndFree may have freed the thread
    // before this runs. The lookup then gives null.
    Queue([form = ShChdHandle] {
        TRaporThread* thread = FindRaporThread(form);
        if (!thread || !thread->StopAndFree()) return;
        // A form that was closed during the run had to stay alive for the thread, so it is
        // released here, after the thread.
        if (auto* report = ObjectOf<TRaporForm>(form); report && report->Kapaniyor) report->Release();
    });
}

// --- Calls in the window thread ---

void TRaporThread::RunLaterSteps() {
    // The list is emptied before the first step runs. If a step throws, the rest of the batch is
    // dropped and not run again by the next Synchronize. Kapaniyor is tested before each step,
    // because a step may change it.
    for (const Step& step : std::exchange(later_, {}))
        if (!RapFrm->Kapaniyor) step();
}

void TRaporThread::Synchronize(const Step& step) {
    // In the window thread the step runs directly, and its exceptions go to the caller.
    if (InWindowThread()) return step();
    bool failed = false;
    ::Synchronize([&] {
        try {
            // The user may have switched to an earlier sheet since the last step, so switch back to the last one.
            if (IRaporBook& book = *RapFrm->RaporBook; !RapFrm->Bitti && book.Sheet() != book.NumSheets())
                book.SetSheet(book.NumSheets());
            RunLaterSteps();
            step();
        } catch (...) {
            failed = RapFrm->Failed = true;
            ReportException();
        }
    });
    sinceSteps_.restart();
    // The error was already shown in the window thread. Abort is called outside the lambda,
    // because the work to be ended is that of the calling thread.
    if (failed) Abort();
}

void TRaporThread::ZelSync(int OprCode, const Step& step) {
    // Puts the previous code back even if Synchronize throws.
    const QScopedValueRollback code(operationCode_, OprCode);
    Synchronize(step);
}

void TRaporThread::RunLater(Step step) {
    if (InWindowThread()) return step();
    later_.push_back(std::move(step));
    // No timer empties the list: after the last call, up to 249 steps can wait for the next
    // Synchronize.
    if (later_.size() >= StepsPerBatch || sinceSteps_.hasExpired(MaxBatchDelayMs)) Synchronize([] {});
}

// --- The run ---

void TRaporThread::InternalIPSExecute() {
    Guarded([this] { Build(); });
    Guarded([this] {
        Synchronize([this] {
            FinishReport();
            if (!RapFrm->Kapaniyor && RapFrm->WindowState() != TForm::wsMinimized)
                RapFrm->CallDesktopEvent(FormActivated);
        });
    });
    Guarded([this] { Synchronize([this] { FreeReportObjects(); }); });
    Synchronize([this] { ShowElapsedTime(); });
}

void TRaporThread::Build() {
    try {
        QString custom;
        Synchronize([&] {
            ModifyColumns();
            custom = CustomReportFile();
        });
        if (custom.isEmpty())
            BuildReport();
        else
            Synchronize([&] { RunCustomReport(custom); });
        // Runs the steps that are still waiting, while their errors still count as errors of the
        // build.
        Synchronize([] {});
    } catch (...) {
        Synchronize([this] { RapFrm->Failed = true; });
        // After termination the error is dropped; otherwise it goes on to Guarded.
        if (!Terminated()) throw;
    }
}

void TRaporThread::FinishReport() { RapFrm->RapFormat(); }

QString TRaporThread::Remark() const { return HasFoundNothing() ? u"Seçime uyan kayıt yok."_s : QString(); }

void TRaporThread::ShowElapsedTime() {
    // The time is formatted as a fraction of a day: 90 seconds are 90,000 / 86,400,000, or about
    // 0.00104.
    constexpr double millisecondsADay = 86'400'000;
    if (RapFrm->Failed) return RapFrm->ShowStatus(u"Rapor yarıda kaldı, bilgiler eksik. Raporu yeniden alınız."_s);
    const QString remark = Remark();
    RapFrm->ShowStatus(
        GetTextById(DoneText) + u"  -  "_s + GetTextById(ElapsedText) + u' ' +
        FormatDateTime(ProcessFormat().longTimeFormat, double(sinceStart_.elapsed()) / millisecondsADay) +
        (remark.isEmpty() ? remark : u"  -  "_s + remark));
}

bool TRaporThread::HasFoundNothing() const {
    // A report with a second sheet counts as having found something, even if its sheets are empty.
    return RapFrm->RaporBook->NumSheets() == 1 && RapFrm->RaporBook->LastRow() < 1;
}

// Returns the spreadsheet that replaces this report in some installations, or an empty text if there is none.
QString TRaporThread::CustomReportFile() const {
    // A ReportUnqId of R5 and culture 1 give the file name R5_1.ZDER.
    const QString file =
        Session().Prog_Dir() + RapFrm->ReportUnqId + u'_' + QString::number(Session().ZelvarCulture()) + u".ZDER"_s;
    return QFile::exists(file) ? file : QString();
}

// Build passes this as one step, so the window is blocked until the custom report is complete.
void TRaporThread::RunCustomReport(const QString& file) {
    const QString path = CommonLibraryPath(u"ZelExcRp50.DLL"_s);
    const LibraryHandle library = LoadDll(path);
    if (!library) RaiseWarning(path + u" dosyası "_s + file + u" için okunamadı"_s);
    const auto unload = qScopeGuard([library] { FreeModuleDll(library); });
    const auto copy = FindExport<void(DataGlobal, QString, TRaporForm*, TRaporThread*)>(library, "CopyZDERReportToVF1");
    if (!copy)
        RaiseWarning(u"CopyZDERReportToVF1 method not found.\r\n"_s + file +
                     u" rapor dosyasını çalıştırmak için ZelExcRp.dll dosyasının sürümü eski olabilir."_s);
    CallLibrary(library, [&] { copy(GetDataGlobal(), file, RapFrm, this); });
}
