/*
 * Closes the remaining leave of the selected employees and, if PuanOk is ticked, has it paid
 * through a payroll item. The button's batch reads the controls, checks the item and hands
 * everything to CloseLeave. Without the tick it passes no item, so leave is closed but not written
 * into the payroll.
 */
#include "module/inputs/leave/izin_kapatma_form.h"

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

#include "module/inputs/leave/izin_kapatma_form.form.inc"

namespace {

const ProgramForm<TIzinKapaForm> registration;

}  // namespace

void TIzinKapaForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    RaporBtn1->SetCaption(u"&Tamam"_s);
    BindItemName(*SiraAdi, *SiraNo, *KyGrup);
    // Both handlers run once here so that the look-up and the enabled fields match the initial
    // choices.
    KyGrupClick(Sender);
    PuanOkClick(Sender);
}

void TIzinKapaForm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(196);
}

void TIzinKapaForm::KyGrupClick(TObject*) {
    SiraNoReh->LURestriction = ItemsOfMonthCondition(KyGrup->ItemIndex() + 1, WithoutPremiumDaysCondition);
}
void TIzinKapaForm::PuanOkClick(TObject*) { Enable({KyGrup, SiraNo, SiraNoReh}, PuanOk->Checked()); }

void TIzinKapaForm::RaporBtn1Click(TObject*) {
    const BatchEnd end = RunBatch(*this, {.logKind = u"PUANTAJ"_s}, [&](BatchRun& run) {
        const auto item = PuanOk->Checked() ? std::optional(EnteredItem(*KyGrup, *SiraNo)) : std::nullopt;
        if (item) DemandItemOfClosedLeave(*SiraNo, *item);
        // Index 0 limits the run to employees whose exit lies in the current month.
        CloseLeave(run, SelectedEmployeesSql(*this), CikanTum->ItemIndex() == 0, item);
    });
    if (end != BatchEnd::NotRun) Close();
}

#include "moc_izin_kapatma_form.cpp"
