/*
 * Renames a wage code of the current month. Each field is checked when the clerk leaves it: the
 * old code must exist and the new one must not. The OK button repeats both checks inside the
 * batch, directly before the renaming, because a field can also be left without its check.
 */
#include "module/wagecodes/uc_kod_deg_form.h"

#include <optional>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "module/wagecodes/wage_codes.h"
#include "platform/controls/standard.h"
#include "framework/data/sql.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "module/shell/payroll_lookups.h"

#include "module/wagecodes/uc_kod_deg_form.form.inc"

namespace {

const ProgramForm<TUcKodDegForm> registration;

const TDataSet& Sirket() { return *MirMainForm->xqPerGenel; }

// The description of a code of the current month; nothing when there is no such code.
std::optional<QString> DescriptionOf(const QString& code) {
    return ReadText(
        TXQuery::SQLWithNoLock(u"Select HESAPACIK From HESAP WHERE "_s + WageCodeMonth(Sirket()).FilterOf(code)));
}

}  // namespace

void TUcKodDegForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(122); }

// The clerk may cancel without entering a valid code first.
bool TUcKodDegForm::IsCancelling() const { return ActiveControl() == Iptal; }

void TUcKodDegForm::CheckCode(TZelEdit& edit, bool mustExist) {
    // Trimmed in the same way as in TamamClick, so the code that is checked is the code that is
    // renamed.
    const QString code = edit.Text().trimmed();
    const std::optional<QString> description = DescriptionOf(code);
    // Shown before the refusals, so that an unknown code also clears the description of the one
    // before it. The check of the new code leaves the description alone.
    if (mustExist) Acik->SetText(description.value_or(QString()));
    if (code.isEmpty()) RefuseQuietly(edit, GetIdText(EmptyFieldText));
    // One comparison covers both cases. An old code without a row gives false against true, and a
    // new code with a row gives true against false; both are refused.
    if (description.has_value() != mustExist)
        RefuseQuietly(edit, mustExist ? u"Bu ayda böyle bir hesap kodu yok."_s : u"Bu hesap kodu zaten var."_s);
}

void TUcKodDegForm::EHesKodExit(TObject*) {
    if (!IsCancelling()) CheckCode(*EHesKod, true);
}

void TUcKodDegForm::EHesKod_RehClick(TObject*) { PickInto(*EHesKod, WageCodeLookup(CompanyMonth::Current(Sirket()))); }

void TUcKodDegForm::YHesKodExit(TObject*) {
    // The clerk may go back to correct the old code before the new one is valid.
    if (!IsCancelling() && ActiveControl() != EHesKod) CheckCode(*YHesKod, false);
}

void TUcKodDegForm::TamamClick(TObject*) {
    const BatchEnd end = RunBatch(*this, {.logKind = u"HESAP"_s}, [this](BatchRun& run) {
        CheckCode(*EHesKod, true);
        CheckCode(*YHesKod, false);
        RenameWageCode(run, Sirket(), EHesKod->Text().trimmed(), YHesKod->Text().trimmed());
    });
    // When the batch didn't run, the form stays open with its input.
    if (end == BatchEnd::NotRun) return;
    MirMainForm->xqPerGenel->ReFresh();
    Close();
}

#include "moc_uc_kod_deg_form.cpp"
