/*
 * Gathers the items under which the month's leave goes into the payroll and starts
 * WriteLeaveIntoPayroll for the selected employees. Two check boxes steer it: IlkKazancaAktarCheck
 * leaves the item of taken leave open, and ManualKap adds an item for closed leave. Their handlers
 * switch the matching fields on and off, the group handlers narrow the look-ups, and FormCreate
 * calls all four once to bring the window into step.
 */
#include "module/inputs/leave/izin_olustur_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/inputs/input_windows.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "framework/controls/rehber_btn.h"
#include "module/common/payroll_session.h"
#include "module/inputs/leave/leave_into_payroll.h"

#include "module/inputs/leave/izin_olustur_form.form.inc"

namespace {

const ProgramForm<TIzinOlFrm> registration;

// Shared by the look-up and the check before the run, so that an item typed by hand meets the same
// condition as one picked from the list.
const QString OfLeaveDays = u"SSK_GUN = 'I'"_s;

}  // namespace

void TIzinOlFrm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    RaporBtn1->SetCaption(u"&Tamam"_s);
    NameItem(*NormalIzinAdi, *SiraNoNormalIzin, *NormalIzinKyGrup);
    NameItem(*KapatilmisIzinAdi, *SiraNoKapatilmisIzin, *KapatilanIzinKyGrup);
    NormalIzinKyGrupClick(Sender);
    KapatilanIzinKyGrupClick(Sender);
    ManualKapClick(Sender);
    IlkKazancaAktarCheckClick(Sender);
}

void TIzinOlFrm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(195);
}

void TIzinOlFrm::ManualKapClick(TObject*) {
    Enable({KapatilanIzinKyGrup, SiraNoKapatilmisIzin, SiraNoKapatilmisIzinReh}, ManualKap->Checked());
}

void TIzinOlFrm::IlkKazancaAktarCheckClick(TObject*) {
    // A tick turns these fields off: the run then uses each employee's first payroll line whose
    // SSK_GUN is I, by kind and number.
    Enable({NormalIzinKyGrup, SiraNoNormalIzin, SiraNoNormalIzinReh}, !IlkKazancaAktarCheck->Checked());
}

void TIzinOlFrm::NormalIzinKyGrupClick(TObject*) {
    SiraNoNormalIzinReh->LURestriction = ItemsOfMonth(NormalIzinKyGrup->ItemIndex() + 1, OfLeaveDays);
}

void TIzinOlFrm::KapatilanIzinKyGrupClick(TObject*) {
    SiraNoKapatilmisIzinReh->LURestriction = ItemsOfMonth(KapatilanIzinKyGrup->ItemIndex() + 1, WithoutPremiumDays);
}

void TIzinOlFrm::RaporBtn1Click(TObject*) {
    const BatchEnd end = RunBatch(*this, {.logKind = u"PUANTAJ"_s}, [&](BatchRun& run) {
        LeaveItems items;
        if (!IlkKazancaAktarCheck->Checked()) {
            items.taken = ItemIn(*NormalIzinKyGrup, *SiraNoNormalIzin);
            // Days that went to another kind of item would come off the normal ones again with every run.
            if (!IsItemOfMonth(*items.taken, OfLeaveDays))
                RefuseQuietly(*SiraNoNormalIzin,
                              items.taken->Caption() +
                                  u" seçilemez: 21 numaralı programda \"SGK Günü\" alanı \"I - İzin\" olmalı."_s);
        }
        // Without this item, WriteLeaveIntoPayroll reads only entries with reason I, so closed
        // leave stays out of the run.
        if (ManualKap->Checked()) {
            items.closed = ItemIn(*KapatilanIzinKyGrup, *SiraNoKapatilmisIzin);
            DemandItemOfClosedLeave(*SiraNoKapatilmisIzin, *items.closed);
        }
        WriteLeaveIntoPayroll(run, SelectedEmployees(*this), items);
    });
    // Any other end leaves the window open with its entries.
    if (end == BatchEnd::Done) Close();
}

#include "moc_izin_olustur_form.cpp"
