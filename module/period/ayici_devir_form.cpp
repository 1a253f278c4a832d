/*
 * Closes a part of the month from a modal window. The button hands its steps to RunBatch as a
 * lambda, in which the choice in DevirSekli selects both the question and the way ClosePartOfMonth
 * treats the rest of the month. A return inside the lambda leaves only the lambda. What happens to
 * the window afterwards depends on the result of RunBatch.
 */
#include "module/period/ayici_devir_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/shell/batch_window.h"
#include "module/shell/moved_period.h"
#include "platform/controls/standard.h"

#include "module/period/ayici_devir_form.form.inc"

namespace {

const ProgramForm<TAyiciDevirForm> registration;

}  // namespace

void TAyiciDevirForm::FormCreate(TObject* Sender) { TPFormChild::FormCreate(Sender); }
void TAyiciDevirForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(50); }

void TAyiciDevirForm::TamambnClick(TObject*) {
    const BatchJob job{.logKind = u"DEVIR"_s, .right = InsertOrEdit, .movesPeriod = true};
    const BatchEnd end = RunBatch(*this, job, [this](BatchRun& run) {
        // The position in the list is used as the enum value, so the entries must keep the order
        // of RestOfMonth.
        const auto rest = RestOfMonth(DevirSekli->ItemIndex());
        const QString question = rest == RestOfMonth::RemainingDays
                                     ? u"PUANTAJLAR KALAN GÜN ÜZERİNDEN HESAPLANACAK..."_s
                                     : u"PUANTAJLAR SIFIRLANACAK..."_s;
        if (!Agrees(question)) return DevirSekli->SetFocus();
        if (!CloseEntryWindows(this)) return Close();
        ClosePartOfMonth(run, rest);
    });
    // Without a run the window stays open and ModalResult isn't set.
    if (end == BatchEnd::NotRun) return;
    ReloadCompanyPeriod();
    ModalResult = mrOk;
}

#include "moc_ayici_devir_form.cpp"
