/*
 * Turns open leave requests of the selected employees into leave entries. The window is modal and
 * lives only as long as the call that opens it. The state of the date controls doubles as the
 * filter: an enabled date limits the requests, a disabled one doesn't. The button reads the
 * matching requests in a batch run and stores them one by one with a progress window, while
 * isRunning_ blocks a second start and the closing of the window. Requests that can't be stored
 * are listed in the final message.
 */
#include "module/inputs/leave/b2e_izin_kayit_form.h"

#include <QScopeGuard>
#include <QScopedValueRollback>
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/inputs/input_windows.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "module/common/payroll_session.h"
#include "module/inputs/leave/progress_form.h"
#include "module/records/leave_entries.h"
#include "platform/controls/date_time_picker.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/handles.h"

#include "module/inputs/leave/b2e_izin_kayit_form.form.inc"

namespace {

const ProgramForm<TFRM_B2EIzinKayit> registration;

}  // namespace

TForm* TFRM_B2EIzinKayit::Open(const ProgramStart& start) {
    Init_Form(start.owner, start.program);
    // The window was shown modally and is already deleted at this point, so there is no form to
    // hand back.
    return nullptr;
}

void TFRM_B2EIzinKayit::Init_Form(TComponent* Owner, int program) {
    auto* form = CreateComponent<TFRM_B2EIzinKayit>(Owner, -1, program);
    // The form is looked up again by its handle after ShowModal, because the pointer would dangle
    // if the form had been destroyed in the meantime. Deleting a null pointer does nothing.
    const qint32 handle = HandleOf(form);
    form->ShowModal();
    delete ObjectOf<TForm>(handle);
}

void TFRM_B2EIzinKayit::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    PayrollSession().SetZelvar_Program(257);
    RaporBtn1->SetCaption(u"&Tamam"_s);
    Siralama->SetVisible(false);
    for (TDateTimePicker* date : {DT_Start, DT_End}) date->SetDate(Today());
    UpdateControlStates();
}

// While requests are being stored the window has to stay, since Store still works on its members.
bool TFRM_B2EIzinKayit::CloseQuery() { return !isRunning_ && TZuvuOnSorguFormEk2::CloseQuery(); }

void TFRM_B2EIzinKayit::UpdateControlStates() {
    if (IsDestroying()) return;
    const bool isFiltered = RB_FilteredRecs->Checked();
    Enable({DT_Start_L, DT_End_L}, isFiltered);
    // RaporBtn1Click tells from this state whether a date limits the requests, so it must be kept
    // up to date after each change of the ticks.
    DT_Start->SetEnabled(isFiltered && DT_Start_L->Checked());
    DT_End->SetEnabled(isFiltered && DT_End_L->Checked());
    TZuvuOnSorguFormEk2::UpdateControlStates();
}

void TFRM_B2EIzinKayit::RB_AllRecsClick(TObject*) { UpdateControlStates(); }

void TFRM_B2EIzinKayit::RB_FilteredRecsClick(TObject*) {
    DT_Start_L->SetChecked(true);
    DT_End_L->SetChecked(true);
    UpdateControlStates();
}

// At least one of the two dates always stays ticked.
void TFRM_B2EIzinKayit::DT_Start_LClick(TObject*) {
    DT_Start_L->Checked() ? DT_Start->SetDate(Today()) : DT_End_L->SetChecked(true);
    UpdateControlStates();
}

void TFRM_B2EIzinKayit::DT_End_LClick(TObject*) {
    // Ticking the end date presets it to one month from today, while the start date is preset to
    // today.
    DT_End_L->Checked() ? DT_End->SetDate(AddMonths(Today(), 1)) : DT_Start_L->SetChecked(true);
    UpdateControlStates();
}

// Runs when a date is left, not while it is typed, since its first digits make another date.
void TFRM_B2EIzinKayit::DT_StartChange(TObject*) {
    // Adjusted only if both dates are in use. A start of 10 May with an end of 3 May moves the end
    // to 11 May.
    if (DT_Start->Enabled() && DT_End_L->Checked() && DT_Start->Date() > DT_End->Date())
        DT_End->SetDate(DT_Start->Date() + 1);
}

void TFRM_B2EIzinKayit::DT_EndChange(TObject* Sender) { DT_StartChange(Sender); }

void TFRM_B2EIzinKayit::RaporBtn1Click(TObject*) {
    if (isRunning_) return;
    DT_StartChange(this);  // the Enter key starts the run without leaving the field
    RunBatch(*this, {.right = InsertOperation}, [&](BatchRun&) {
        // A disabled date is passed as 0, which stands for no limit on that side.
        const auto bound = [](const TDateTimePicker& date) { return date.Enabled() ? date.Date() : 0; };
        const std::vector<LeaveRequest> requests =
            ReadOpenRequests(SelectedEmployeesSql(*this), bound(*DT_Start), bound(*DT_End));
        ShowMessageBox(requests.empty() ? u"Kriterlere uygun kayıt bulunamadı"_s : Store(requests), InformationMessage);
    });
}

// Stores each request by itself. Its leave entry marks it as done, so the next run continues with the requests that are
// left. Returns the message for the clerk.
QString TFRM_B2EIzinKayit::Store(const std::vector<LeaveRequest>& requests) {
    // Reset on each way out of the method, including an exception. Otherwise the window could no
    // longer be closed or the run started again.
    const QScopedValueRollback running(isRunning_, true);
    const WorkCalendar calendar;
    const CompanyMonth month = CompanyMonth::Current();
    const int all = int(requests.size());
    TFRM_Progress::InitForm(this, all, 0);
    // Removes the progress window after completion, after a stop and after an exception alike.
    const auto frees = qScopeGuard(TFRM_Progress::FreeForm);
    QStringList notes;
    for (int done = 0; const LeaveRequest& request : requests) {
        try {
            // The dates are tested first, so the search for existing leave gets only valid ones.
            // It is made for each request after the earlier ones were stored, so a request that
            // overlaps one from this same run is left out too.
            const QString reason = !request.HasValidDates() ? u"tarihleri geçersiz"_s
                                   : HasLeaveBetween(month.Employee(request.employee), request.first, request.last)
                                       ? u"günleri için izin zaten girilmiş"_s
                                       : QString();
            reason.isEmpty() ? StoreRequest(request, calendar)
                             : notes.append(u"Personel %1: %2 numaralı izin talebinin %3, talep işlenmedi."_s.arg(
                                   request.employee, QString::number(request.key), reason));
        } catch (Exception& error) {
            // done counts the requests finished before this one, including those left out with a
            // note. If the third fails, the message speaks of two.
            error.SetMessage(
                u"%1 sicil numaralı personelin izin talebi işlenemedi; ondan önceki %2 talep işlendi.\r\n"_s
                    .arg(request.employee)
                    .arg(done) +
                error.Message());
            throw;
        }
        // A stop counts only while requests are left. With 5 requests, stopping after the third
        // reports 3 of 5, but stopping after the fifth falls through to the message of completion.
        if (TFRM_Progress::UpdateVal(++done) && done < all)
            return u"İşlem durduruldu: %1 talebin %2 tanesi işlendi."_s.arg(all).arg(done) + ListedNotes(notes);
    }
    return u"İşlem tamamlandı"_s + ListedNotes(notes);
}

#include "moc_b2e_izin_kayit_form.cpp"
