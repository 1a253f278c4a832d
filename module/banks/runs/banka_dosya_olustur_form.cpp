/*
 * Collects the choices for a payment run and starts it as a batch. FormCreate completes the list
 * of payment kinds, and the change handlers show or enable the controls that apply to the current
 * choice. tamambnClick reads the controls inside the batch callback and passes them to
 * CreatePaymentRun as PaymentRunOptions.
 */
#include "module/banks/runs/banka_dosya_olustur_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "module/banks/runs/payment_run.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/banks/runs/banka_dosya_olustur_form.form.inc"

namespace {
const ProgramForm<TBankaDosyaOlusturForm> registration;
}

void TBankaDosyaOlusturForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // The position in this list is cast to PaymentKind, so the items must follow the order of that
    // enumeration. This one goes at the end, so its absence doesn't shift the others.
    if (IsVersionAtLeast502()) ne->Items()->Add(u"Gelir Vergisi Farkı"_s);
    ne->SetItemIndex(int(PaymentKind::NetWage));
    for (TRehberBtn* lookup : {SirBas_Rehber, SirBit_Rehber}) lookup->LURestriction = Sql(u" CP_YEDEK2 = %1", u"A");
}

void TBankaDosyaOlusturForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(78); }

void TBankaDosyaOlusturForm::neChange(TObject*) {
    const bool isNetWage = PaymentKind(ne->ItemIndex()) == PaymentKind::NetWage;
    GidindHaric->SetEnabled(isNetWage);
    // tamambnClick reads the tick even when the box is disabled, so it has to be removed too.
    if (!isNetWage) GidindHaric->SetChecked(false);
}

void TBankaDosyaOlusturForm::neSelect(TObject*) {
    gbAvansSecim->SetVisible(PaymentKind(ne->ItemIndex()) == PaymentKind::Advance);
}

// Without the tick, all advances are paid and the item number is ignored, so it can't be entered.
void TBankaDosyaOlusturForm::cbAvansSecimYapilsinClick(TObject*) {
    for (TControl* control : std::initializer_list<TControl*>{neKesinti, rehKesinti})
        control->SetEnabled(cbAvansSecimYapilsin->Checked());
}

void TBankaDosyaOlusturForm::CBBankaSecClick(TObject*) { RGBanka->SetEnabled(CBBankaSec->Checked()); }

void TBankaDosyaOlusturForm::tamambnClick(TObject*) {
    RunBatch(*this, PaymentRunJob(), [this](BatchRun& run) {
        PaymentRunOptions options{.firstCompany = SirBas->Text().trimmed(),
                                  .lastCompany = SirBit->Text().trimmed(),
                                  .kind = PaymentKind(ne->ItemIndex()),
                                  .addsEarlierParts = ayicitop->Checked(),
                                  .excludesRefund = GidindHaric->Checked()};
        // The kind is checked as well, since neSelect only hides the group and its tick survives a
        // change to another kind.
        if (options.kind == PaymentKind::Advance && cbAvansSecimYapilsin->Checked()) {
            if (neKesinti->Text().trimmed().isEmpty())
                RefuseQuietly(*neKesinti, u"Avansın kesinti numarasını giriniz."_s);
            options.advanceItem = neKesinti->AsInteger();
        }
        // The choices count from 0 and the accounts from 1, so the first choice gives slot 1.
        if (CBBankaSec->Checked()) options.slot = RGBanka->ItemIndex() + 1;
        CreatePaymentRun(run, options);
    });
}

#include "moc_banka_dosya_olustur_form.cpp"
