#include "platform/controls/work_progress.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProgressDialog>
#include <QScopedValueRollback>
#include <QThread>

#include "platform/runtime/exceptions.h"

namespace {

// The progress window opens only after so many steps and so much time. One that closes again at once would only
// distract.
constexpr int StepsBeforeWindow = 50, MillisecondsBeforeWindow = 1000;
constexpr int MillisecondsBetweenUpdates = 100;

}  // namespace

struct WorkProgress::Work {
    Work() { Restart(); }

    void Restart() {
        dialog.reset();
        steps = 0;
        sinceShown.start();
    }

    void Show(const QString& what, int done, int total) {
        constexpr int width = 360;
        if (!dialog) {
            dialog = std::make_unique<QProgressDialog>(QString(), u"Vazgeç"_s, 0, total);
            dialog->setWindowTitle(title);
            dialog->setWindowModality(Qt::ApplicationModal);
            dialog->setMinimumWidth(width);
            dialog->setAutoReset(false);
            dialog->show();
        }
        dialog->setLabelText(what + u": "_s + QString::number(done) + (total > 0 ? u" / %1"_s.arg(total) : QString()));
        dialog->setMaximum(total);
        dialog->setValue(std::min(done, total));
        QCoreApplication::processEvents();
        // Escape only hides the dialog, which also counts as cancelling.
        if (dialog->wasCanceled() || !dialog->isVisible()) Abort();
        sinceShown.start();
    }

    QString title;
    int steps = 0;
    QElapsedTimer sinceShown;
    std::unique_ptr<QProgressDialog> dialog;
};

thread_local std::weak_ptr<WorkProgress::Work> WorkProgress::current_;

WorkProgress::WorkProgress(const QString& title) : work_(current_.lock()) {
    if (!qApp || QThread::currentThread() != qApp->thread()) return;
    if (!work_) current_ = work_ = std::make_shared<Work>();
    work_->title = title;
}

WorkProgress::~WorkProgress() {
    if (work_) work_->Restart();
}

void WorkProgress::Step(const QString& what, int done, int total) {
    const std::shared_ptr<Work> work = current_.lock();
    if (!work || ++work->steps < StepsBeforeWindow) return;
    if (!work->sinceShown.hasExpired(work->dialog ? MillisecondsBetweenUpdates : MillisecondsBeforeWindow)) return;
    // Showing the progress also handles events. What these start doesn't belong to this work.
    const QScopedValueRollback apart(current_, std::weak_ptr<Work>());
    work->Show(what, done, total);
}
