// Program 52, which has no window: reopens the part of the month that was closed last.

#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/shell/batch_window.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/moved_period.h"
#include "platform/controls/form.h"
#include "platform/controls/status_bar.h"

namespace {

// Handed to RunBatch as the display for the steps of the run, since this program has no window of
// its own.
void ShowStep(const QString& step) {
    MirMainForm->StatusBar1()->SetSimpleText(step);
    // Draws the text at once. The run doesn't return to the message loop between two steps, so a
    // mere request to paint would wait.
    MirMainForm->StatusBar1()->Repaint();
}

void ReturnToLastPart(BatchRun& run) {
    if (!Agrees(u"Üzerinde Çalışılan Puantajlar Sıfırlanacak !..."_s)) return;
    // A count of 0 means that nothing is closed, so the run ends here with every window still
    // open.
    if (ReadNumber(u"SELECT KACAYICI FROM SIRKET WHERE "_s + BuildWorkplaceFilter()) <= 0) {
        ShowMessageBox(NoClosedPartText.toString(), InformationMessage);
        return;
    }
    // Comes before the data changes. If the windows can't all be closed, nothing is reopened.
    if (!CloseEntryWindows()) return;
    ReopenLastPart(run);
    ReloadCompanyPeriod();
}

void AyIciBilgilerineDon() {
    PayrollSession().SetZelvar_Program(52);
    RunBatch({.name = u"Ay İçi Bilgilerine Dönüş"_s, .logKind = u"DEVIR"_s, .right = InsertOrEdit, .movesPeriod = true},
             ShowStep, ReturnToLastPart);
}

const struct Registration {
    const QString name = u"AyIciBilgilerineDon"_s;
    Registration() {
        // All work is done inside the callback, so there is no form to return.
        ProgramForms::Add(name, [](const ProgramStart&) -> TForm* {
            AyIciBilgilerineDon();
            return nullptr;
        });
    }
    ~Registration() { ProgramForms::Remove(name); }
} registration;

}  // namespace
