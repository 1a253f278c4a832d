#include "module/banks/online/frm_wait_window.h"

#include <QCoreApplication>
#include <QPointer>

#include "platform/controls/memo.h"
#include "platform/controls/standard.h"

#include "module/banks/online/frm_wait_window.form.inc"

namespace {
QPointer<TFrmWaitWindow> current;
}

void TFrmWaitWindow::ShowNew() {
    CloseCurrent();
    current = CreateComponent<TFrmWaitWindow>(nullptr, -1, -1);
    current->Show();
    // The call that follows lets nothing be drawn. No click is taken meanwhile: it could close the sending window.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    if (current) current->Repaint();
}

void TFrmWaitWindow::Tell(const QString& outcome) {
    if (current) current->memoMesaj->SetText(outcome);
}

void TFrmWaitWindow::CloseCurrent() {
    if (TFrmWaitWindow* window = std::exchange(current, nullptr)) window->Close();
}

void TFrmWaitWindow::btnRetryClick(TObject*) { Close(); }

#include "moc_frm_wait_window.cpp"
