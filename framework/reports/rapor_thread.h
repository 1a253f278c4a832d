#pragma once

#include <QElapsedTimer>

#include "framework/reports/core_thread.h"

class TRaporForm;

// Fills a report form, while its window stays usable. The steps, in their order:
//
//   ModifyColumns       window thread; again for each new sheet
//   BuildReport         worker thread; creates its queries itself, because a connection belongs to one thread
//   FinishReport        window thread, also after an error
//   FreeReportObjects   window thread, also after an error
//   ShowElapsedTime     window thread
//
// The thread frees itself. Its form exists at least as long, even if the user closes it; then Terminated returns true.
class TRaporThread : public TCoreThread {
public:
    using Step = std::function<void()>;

    explicit TRaporThread(TRaporForm& RpFrm);
    ~TRaporThread() override;

    template <class Thread, class... Arguments>
    static void Run(TRaporForm& form, Arguments&&... arguments) {
        (new Thread(form, std::forward<Arguments>(arguments)...))->Start();
    }
    // Waits until the thread has ended, and frees it. Don't call it from one of the thread's own steps.
    bool StopAndFree();

    // Everything that touches the form or its book must go through one of these. The steps run in the window thread, in
    // the order of the calls. An error in a step is shown to the user and ends the report.
    void Synchronize(const Step& step);
    void ZelSync(int OprCode, const Step& step);
    // Collects steps and runs many of them at once. So the call usually returns before its step has run, and the step
    // must copy the values that it needs.
    void RunLater(Step step);
    int OperationCode() const { return operationCode_; }  // the code of the running ZelSync call; otherwise -1

    TRaporForm* const RapFrm;
    const qint32 ShChdHandle;  // handle of the report form

protected:
    virtual void ModifyColumns() {}
    virtual void BuildReport() {}
    virtual void FinishReport();
    virtual void FreeReportObjects() {}
    virtual void ShowElapsedTime();
    virtual QString Remark() const;  // a hint for the user about the result; empty for none
    virtual bool HasFoundNothing() const;

    void InternalIPSExecute() override;
    void DoTerminate() override;

private:
    void Build();
    void RunLaterSteps();
    QString CustomReportFile() const;
    void RunCustomReport(const QString& file);

    int operationCode_ = -1;
    bool stopping_ = false;
    std::vector<Step> later_;
    QElapsedTimer sinceStart_, sinceSteps_;
};

// Returns the thread that fills a form, or null if it has ended. Call both functions in the window thread only.
TRaporThread* FindRaporThread(qint32 formHandle);
int RunningRaporThreads();
