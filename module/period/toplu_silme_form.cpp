#include "module/period/toplu_silme_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/period/bulk_changes.h"
#include "module/period/entered_month.h"
#include "module/shell/batch_window.h"
#include "platform/controls/standard.h"

#include "module/period/toplu_silme_form.form.inc"

namespace {

const ProgramForm<TTopluSilmeForm> registration;

}  // namespace

// Proposes the end of the last third of a year that is over.
void TTopluSilmeForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    const YearMonth now = CompanyMonth::Current();
    ShowMonth(now.Shifted(-1 - (now.month - 1) % 4), *ay, *yil);
}

void TTopluSilmeForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(128); }

void TTopluSilmeForm::TamambnClick(TObject*) {
    RunBatch(*this, {.logKind = u"SICIL"_s, .right = DeleteOperation},
             [this](BatchRun& run) { DeleteFormerEmployees(run, EnteredMonth(*ay, *yil, 1901, 9998)); });
}

#include "moc_toplu_silme_form.cpp"
