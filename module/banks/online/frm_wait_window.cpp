#include "module/banks/online/frm_wait_window.h"

#include <QCoreApplication>
#include <QPointer>

#include "platform/controls/memo.h"
#include "platform/controls/standard.h"

#include "module/banks/online/frm_wait_window.form.inc"

namespace {
QPointer<TFrmWaitWindow> currentWindow;
}

void TFrmWaitWindow::ShowNew() {
    CloseCurrent();
    currentWindow = CreateComponent<TFrmWaitWindow>(nullptr, -1, -1);
    currentWindow->Show();
    // Draws the window now, since the call to the bank will block the program. User input is not processed here, since
    // a click could close the sending window.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    if (currentWindow) currentWindow->Repaint();
}

void TFrmWaitWindow::ShowOutcome(const QString& outcome) {
    if (currentWindow) currentWindow->memoMesaj->SetText(outcome);
}

void TFrmWaitWindow::CloseCurrent() {
    if (TFrmWaitWindow* window = std::exchange(currentWindow, nullptr)) window->Close();
}

void TFrmWaitWindow::btnRetryClick(TObject*) { Close(); }

#include "moc_frm_wait_window.cpp"
