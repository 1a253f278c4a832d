/*
 * Lets the clerk choose a month and, if he wants, one account slot, and then makes the payment run
 * of that month's difference payroll. The work runs as a batch job, and its checks all come before
 * CreateDifferencePaymentRun, which deletes the company's previous run.
 */
#include "module/banks/runs/fark_bank_olus_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "module/banks/runs/payment_run.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/banks/runs/fark_bank_olus_form.form.inc"

namespace {
const ProgramForm<TFarkBankOlusForm> registration;
}

void TFarkBankOlusForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // Month and year come from the same shifted value, so the year follows when the shift crosses
    // January.
    const YearMonth last = CompanyMonth::Current().Shifted(-1);
    Ay->SetText(QString::number(last.month));
    Yil->SetText(QString::number(last.year));
}

void TFarkBankOlusForm::FormShow(TObject*) { PayrollSession().SetZelvar_Program(115); }

// The account choice counts only while the box is checked.
void TFarkBankOlusForm::CBBankaSecClick(TObject*) { RGBanka->SetEnabled(CBBankaSec->Checked()); }

void TFarkBankOlusForm::TamamClick(TObject*) {
    RunBatch(*this, PaymentRunJob(), [this](BatchRun& run) {
        const CompanyMonth month{{Yil->AsInteger(), Ay->AsInteger()}, CurrentCompany()};
        if (month.month < 1 || month.month > 12) RefuseQuietly(*Ay, u"Ay 1 ile 12 arasında olmalı."_s);
        if (month.year < 1) RefuseQuietly(*Yil, u"Yılı giriniz."_s);
        // A slip of the finger would cost the run that is there, and give none.
        if (!HasRow(Sql(u"SELECT SICILNO FROM FPUANTAJ WHERE %1", month.Condition())))
            Refuse(*Ay, month.Caption() + u" için fark hesabı yapılmamış. Önce 110 numaralı programda yapınız."_s);
        // ItemIndex counts from 0 and slots count from 1, so the first item gives slot 1. Without
        // the check mark, each employee's own first account is used.
        CreateDifferencePaymentRun(run, month,
                                   CBBankaSec->Checked() ? ChosenSlot(RGBanka->ItemIndex() + 1) : std::nullopt);
    });
}

#include "moc_fark_bank_olus_form.cpp"
