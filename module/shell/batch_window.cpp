#include "module/shell/batch_window.h"

#include <QScopeGuard>

#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/messages.h"
#include "module/shell/moved_period.h"
#include "platform/controls/button.h"
#include "platform/controls/status_bar.h"
#include "framework/forms/form_status_line.h"

namespace {

BatchEnd Run(const BatchJob& job, const BatchRun::Progress& show, const std::function<void(BatchRun&)>& steps,
             const std::function<void()>& whenRefused) {
    bool hasShown = false;  // the status line is cleared only then: it may show why something was refused
    const auto cleared = qScopeGuard([&] {
        if (hasShown) show({});
    });
    std::optional<BatchRun> run;
    try {
        run.emplace(job, [&](const QString& step) {
            hasShown = true;
            show(step);
        });
        DemandUnmovedPeriod();
        run->CheckPeriodUnmoved = RefuseMovedPeriod;
        steps(*run);
    } catch (const EBatchNotAllowed& refusal) {
        ShowMessageBox(refusal.Message(), NoticeMessage);
        whenRefused();
        return BatchEnd::NotRun;
    } catch (const EAbort&) {
        return run && run->HasStored() ? BatchEnd::Failed : BatchEnd::NotRun;
    } catch (const Exception& error) {
        ShowMessageBox(GetIdText(job.failedText) + u"\r\n"_s + error.Message(), InformationMessage);
        return BatchEnd::Failed;
    }
    if (!run->HasStored()) return BatchEnd::NotRun;
    if (std::exchange(hasShown, false)) show({});
    if (job.doneText != BatchJob::NoClosingMessage)
        ShowMessageBox(GetIdText(job.doneText) + ListedNotes(run->Notes()), InformationMessage);
    return BatchEnd::Done;
}

}  // namespace

QString ListedNotes(const QStringList& notes) {
    constexpr qsizetype most = 20;
    QStringList lines = notes.mid(0, most);
    if (notes.size() > most) lines.append(u"... ve %1 uyarı daha."_s.arg(notes.size() - most));
    return lines.isEmpty() ? QString() : u"\r\n"_s + lines.join(u"\r\n");
}

void ShowStatus(const TBasisZelForm& form, const QString& text) {
    if (const TBasGFrmDM* module = form.GetMainForm()) module->StatusBar1()->SetSimpleText(text);
    TFormStatusLine::ShowNote(form, text);
}

BatchEnd RunBatch(TBasisZelForm& form, BatchJob job, const std::function<void(BatchRun&)>& steps) {
    if (job.name.isEmpty()) job.name = form.Caption();
    const auto show = [&](const QString& step) { ShowStatus(form, step); };
    const BatchEnd end = Run(job, show, steps, [&] { form.Close(); });
    // Moves the focus off the button, so a second Enter doesn't start the run again.
    if (end != BatchEnd::NotRun && dynamic_cast<TCustomButton*>(form.ActiveControl())) form.SelectNext(nullptr, true);
    return end;
}

BatchEnd RunBatch(const BatchJob& job, const BatchRun::Progress& show, const std::function<void(BatchRun&)>& steps) {
    return Run(job, show, steps, [] {});
}
