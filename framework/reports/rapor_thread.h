#pragma once

#include <QElapsedTimer>

#include "framework/reports/core_thread.h"

class TRaporForm;

// Fills a report form while its window goes on answering. The steps, in their order:
//
//   ModifyColumns       window thread; again for each new sheet
//   BuildReport         worker; makes its queries itself, as a query belongs to the connection of its thread
//   FinishReport        window thread, also after a failure
//   FreeReportObjects   window thread, likewise
//   ShowElapsedTime     window thread
//
// It frees itself. Its form lives at least as long, though the user may have closed it: Terminated says so.
class TRaporThread : public TCoreThread {
public:
    using Step = std::function<void()>;

    explicit TRaporThread(TRaporForm& RpFrm);
    ~TRaporThread() override;

    template <class Thread, class... Arguments>
    static void Run(TRaporForm& form, Arguments&&... arguments) {
        (new Thread(form, std::forward<Arguments>(arguments)...))->Start();
    }
    // Waits for its end. Not from one of its own steps.
    bool StopAndFree();

    // Whatever touches the form or its book goes through one of these, and happens in the order of the calls. What a
    // step raises is shown, and ends the report.
    void Synchronize(const Step& step);
    void ZelSync(int OprCode, const Step& step);
    // Waits only now and then, for many steps at once: the step keeps copies of what it needs.
    void RunLater(Step step);
    int OperationCode() const { return operationCode_; }  // of ZelSync; otherwise -1

    TRaporForm* const RapFrm;
    const qint32 ShChdHandle;  // of the form

protected:
    virtual void ModifyColumns() {}
    virtual void BuildReport() {}
    virtual void FinishReport();
    virtual void FreeReportObjects() {}
    virtual void ShowElapsedTime();
    virtual QString Remark() const;  // what the user should know of the result, if anything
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

// The thread that fills a form; null when it has ended. Both for the window thread.
TRaporThread* FindRaporThread(qint32 formHandle);
int RunningRaporThreads();
