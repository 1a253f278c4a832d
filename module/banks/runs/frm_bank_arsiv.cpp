/*
 * Copies the company's current payment run into the archive under a number that the clerk types or
 * looks up. The number is checked when he leaves the box and again when he starts the copy, and a
 * used number is refused both times.
 */
#include "module/banks/runs/frm_bank_arsiv.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/banks/runs/payment_run.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/banks/runs/frm_bank_arsiv.form.inc"

namespace {

const ProgramForm<TfrmBankArsiv> registration;

// The values count up from the first one, so the order must match the message numbers: LookupText
// is 1609 and DoneText is 1612.
enum { NumberText = 1608, LookupText, UsedText, FailedText, DoneText };

}  // namespace

void TfrmBankArsiv::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(228); }

void TfrmBankArsiv::rbArsivKodClick(TObject*) {
    // DISTINCT is needed because the archive has a row for each employee, so a number would be
    // listed many times.
    PickInto(*edtArsivKod, {.table = u"BANKABCK"_s,
                            .columns = {{u"DISTINCT BCKNO"_s, GetIdText(NumberText), ftString}},
                            .title = GetIdText(LookupText),
                            .restriction = BuildWorkplaceFilter()});
}

QString TfrmBankArsiv::ReadUnusedNumber() {
    const QString number = edtArsivKod->Text().trimmed();
    if (IsArchiveNumberUsed(number)) Refuse(*edtArsivKod, UsedText);
    return number;
}

void TfrmBankArsiv::edtArsivKodExit(TObject*) {
    // Without this exception, a used number would keep the clerk from reaching the cancel button.
    if (ActiveControl() != btnIptal) ReadUnusedNumber();
}

void TfrmBankArsiv::btnArsivleClick(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Insert, true, month.year,
                           month.month))
        return;
    // This stays outside the try block, so a refusal isn't reported as a failed copy. If the copy
    // itself fails, the form stays open for another attempt.
    const QString number = ReadUnusedNumber();
    try {
        ArchivePaymentRun(number);
    } catch (const Exception& error) {
        ShowMessageBox(GetIdText(FailedText) + error.Message(), ErrorMessage);
        return;
    }
    ShowMessageBox(GetIdText(DoneText), InformationMessage);
    Close();
}

void TfrmBankArsiv::btnIptalClick(TObject*) { Close(); }

#include "moc_frm_bank_arsiv.cpp"
