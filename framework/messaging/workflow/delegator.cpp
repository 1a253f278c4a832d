/*
 * Runs one of the workflow's two long jobs on the window's own thread while a modal window tells
 * the user about it. DoStartWfBL creates the window for a job, DoAfterCreate picks its texts, and
 * Activate starts the work once the window appears.
 */
#include "framework/messaging/workflow/delegator.h"

#include <QCoreApplication>

#include "framework/foundation/messages.h"
#include "platform/controls/standard.h"

#include "framework/messaging/workflow/delegator.form.inc"

namespace {

constexpr int CaptionText = 834;
constexpr int DelegatingText = 206;
constexpr int UpgradingText = 207;

}  // namespace

void WFObjProcess::DoStartWfBL(WfBLType job) {
    std::unique_ptr<TfrmDelegator>(CreateComponent<TfrmDelegator>(job))->ShowModal();
}

void TfrmDelegator::DoAfterCreate() {
    SetCaption(GetTextById(CaptionText, WorkflowTexts));
    msgMemo->SetText(GetTextById(FProcessType == wfBLRedelegate ? DelegatingText : UpgradingText, WorkflowTexts));
}

void TfrmDelegator::Activate() {
    TBasisZelForm::Activate();
    // The window can be activated again, for instance while events are processed below. Setting
    // the flag first keeps the job from starting twice.
    if (std::exchange(FProcessRunning, true)) return;
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);  // paints the window before the thread is busy
    try {
        FProcessType == wfBLRedelegate ? WFObjProcess::DelegateExpiredWorks()
                                       : WFObjProcess::UpgradeSystemForObjProcess();
    } catch (const Exception& error) {
        // The error ends here so that the window still gets its modal result and closes.
        ShowMessageBox(error.Message(), InformationMessage);
    }
    ModalResult = mrOk;
}

#include "moc_delegator.cpp"
