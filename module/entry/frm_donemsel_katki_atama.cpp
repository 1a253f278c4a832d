/*
 * Extends the dialog for earlier deductions by a target deduction and a choice of companies. The
 * company list is filled on creation if the session belongs to a head office, but MerkezSirket
 * decides whether it is shown and read.
 */
#include "module/entry/frm_donemsel_katki_atama.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_session.h"
#include "module/shell/company_list.h"
#include "module/shell/table_editor_parts.h"

#include "module/entry/frm_donemsel_katki_atama.form.inc"

void TfrmDonemselKatkiAtama::FormCreate(TObject*) {
    if (PayrollSession().MerkezMi) ListCompanies(*SirketList, CompanyMonth::Current());
}

void TfrmDonemselKatkiAtama::FormShow(TObject*) { GrpSirketler->SetVisible(MerkezSirket); }

void TfrmDonemselKatkiAtama::CheckAllClick(TObject* Sender) { SirketList->CheckAll(Sender == HepsiBtn); }

void TfrmDonemselKatkiAtama::kesnoExit(TObject*) {
    Kesinti->SetText({});
    // Moving to the cancel button skips the check, so a wrong number can't hold the user in the
    // dialog.
    if (KesintiNo() > 0 && ActiveControl() != IptalBtn) Kesinti->SetText(DeductionName(*kesno));
}

void TfrmDonemselKatkiAtama::CheckInput() {
    if (kesno->Text().trimmed().isEmpty()) Refuse(*kesno, EmptyFieldText);
    // Called for its refusal alone. A typed 0 passes, while an empty edit doesn't.
    if (KesintiNo() > 0) DeductionName(*kesno);
}

int TfrmDonemselKatkiAtama::KesintiNo() const { return kesno->AsInteger(); }

QStringList TfrmDonemselKatkiAtama::Companies() const {
    return MerkezSirket ? CheckedCompanies(*SirketList) : QStringList();
}

#include "moc_frm_donemsel_katki_atama.cpp"
