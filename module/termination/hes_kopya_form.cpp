/*
 * Copies a wage code to the chosen companies under the same or another code. TamamClick fills an
 * empty target, gathers the codes and the two permissions, asks the clerk and passes everything to
 * CopyWageCode within RunCopy.
 */
#include "module/termination/hes_kopya_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/shell/batch_window.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "module/termination/company_copies.h"
#include "platform/controls/standard.h"

#include "module/termination/hes_kopya_form.form.inc"

namespace {
const ProgramForm<THesKopyaForm> registration;
}

void THesKopyaForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    targets_.Fill(*SirketList, TargetCompanies::AnyMonth);
    // Without MerkezMi the company list is hidden and the box for differing months is locked.
    Sirketler->SetVisible(PayrollSession().MerkezMi);
    cbHedefSirketYilAyFarkliDevamEt->SetEnabled(PayrollSession().MerkezMi);
}

// Proposes the source code as the target but leaves a code alone that is already entered.
void THesKopyaForm::HesKodExit(TObject*) {
    if (HedefHesKod->Text().trimmed().isEmpty()) HedefHesKod->SetText(HesKod->Text());
}

void THesKopyaForm::RehHesKodClick(TObject*) { PickInto(*HesKod, WageCodeLookup(CompanyMonth::Current())); }
void THesKopyaForm::btnHepsiClick(TObject* Sender) { SirketList->CheckAll(Sender == btnHepsi); }

void THesKopyaForm::cbHedefHesapVarsaDevamEtClick(TObject*) {
    // The warning belongs to ticking the box; unticking it stays silent. The message only informs
    // and leaves the tick in place.
    if (!cbHedefHesapVarsaDevamEt->Checked()) return;
    ShowMessageBox(
        u"Kopyalama yapmak istediğiniz hesap kodu hedef şirkette tanımlıyken işlemi çalıştırdığınızda \r\nhedef iş "
        "yerindeki puantajlar bozulabilir."_s,
        InformationMessage);
}

void THesKopyaForm::TamamClick(TObject* Sender) {
    const bool done = RunCopy(*this, u"İşlem tamamlandı!..."_s, [&](BatchRun& run) {
        HesKodExit(Sender);
        // The two flags stand side by side: the first allows an existing target code, the second a
        // target company in another month. Swapped, they would still compile.
        const WageCodeCopy copy{ReadSourceWageCode(*HesKod), HedefHesKod->Text().trimmed(),
                                cbHedefHesapVarsaDevamEt->Checked(), cbHedefSirketYilAyFarkliDevamEt->Checked()};
        const std::vector<CompanyMonth> companies = targets_.ChosenCompanies();
        const QString question =
            u"%1 kaynak hesap kodu, seçilen şirketlere %2 hedef hesap kodu olarak kopyalanacaktır, işleme "
            "devam etmek istiyor musunuz?"_s.arg(copy.source, copy.target);
        if (Agrees(question)) CopyWageCode(run, copy, companies);
    });
    // The window closes only if RunCopy reports success, so otherwise the entries remain.
    if (done) Close();
}

#include "moc_hes_kopya_form.cpp"
