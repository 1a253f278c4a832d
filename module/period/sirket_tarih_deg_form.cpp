/*
 * Starts with the company's current month in the boxes and, on confirmation, relabels the stored
 * work to the month entered. The batch goes from refusal through the user's consent to closing the
 * entry windows, and a stop at any of these steps leaves the work under its old month. After the
 * batch has run, the program follows the company to its new period and the form ends with mrOk.
 */
#include "module/period/sirket_tarih_deg_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/period/month_move.h"
#include "module/period/period_pointer.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/shell/moved_period.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/period/sirket_tarih_deg_form.form.inc"

namespace {

const ProgramForm<TSirketTarihDegForm> registration;

}  // namespace

void TSirketTarihDegForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    ShowMonth(CompanyMonth::Current(CurrentCompany()), *ay, *yil);
}

void TSirketTarihDegForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(132); }

void TSirketTarihDegForm::TamambnClick(TObject*) {
    const BatchEnd end = RunBatch(*this, {.logKind = u"SIRKET"_s, .movesPeriod = true}, [this](BatchRun& run) {
        const CompanyMonth target{EnteredMonth(*ay, *yil, 1981, 9999), CurrentCompany()};
        // The month is unchanged, so there is nothing to relabel and no question to ask.
        if (target == CompanyMonth::Current(target.company)) return Close();
        // The month that would be dropped has been added to the year's taxes.
        if (WasClosed(target))
            Refuse(*ay, u"%1 kapanmış bir ay: o aya 51 numaralı programda dönünüz."_s.arg(target.Caption()));
        if (!Agrees(u"Üzerinde çalışılan bilgiler %1/%2 tarihine aktarılacaktır!"_s.arg(target.month).arg(target.year)))
            return;
        // Asked only when the target month holds work, because the move discards it. A no returns
        // to the month box, so another month can be entered.
        if (HasWorkedIn(target) &&
            !Agrees(u"AKTARILMASI İSTENEN TARİHTE BAŞKA BİR ÇALIŞMA BULUNUYOR. BU ÇALIŞMA İPTAL EDİLECEK !..."_s))
            return ay->SetFocus();
        if (!CloseEntryWindows(this)) return Close();
        RelabelMonth(run, target);
    });
    if (end == BatchEnd::NotRun) return;
    FollowCompanyPeriod();
    ModalResult = mrOk;
}

#include "moc_sirket_tarih_deg_form.cpp"
