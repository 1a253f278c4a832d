/*
 * Records the same exit date and reason for all selected employees. The form's restrictions are
 * turned into the text of a query for employee numbers. Within one batch, FindLeavers uses this
 * text to count who would leave, the clerk confirms, and RecordExits does the work.
 */
#include "module/termination/his_cikis_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/months.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/shell/refusal.h"
#include "module/termination/quick_exit.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/termination/his_cikis_form.form.inc"

namespace {

const ProgramForm<THisCikisForm> registration;

// Without a filter all employees are selected, so the question says how many there are.
bool AgreesToExits(const Leavers& leavers, TDateTime exit) {
    // With nobody to leave there is no question. The message adds the notes on skipped employees,
    // and the false result keeps RecordExits from running.
    if (leavers.count == 0) {
        ShowMessageBox(
            u"Kimsenin çıkışı yapılmadı. Yalnız çıkış tarihi boş olan personelin çıkışı yapılır; seçiminizi "
            "kontrol ediniz."_s +
                ListedNotes(leavers.skippedEmployees),
            InformationMessage);
        return false;
    }
    // An exit before the first day of the current month adds a warning to the question. In March,
    // 28 February brings it and 1 March doesn't.
    const bool isBeforeMonth = exit < CompanyMonth::Current().FirstDay();
    const QString question =
        u"%1 personel %2 tarihinde işten çıkarılacak%3. Devam edilsin mi?"_s.arg(leavers.count)
            .arg(DateToText(exit), isBeforeMonth ? u", bu ay için girilen bilgileri silinecek"_s : QString());
    return Agrees(question);
}

}  // namespace

void THisCikisForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    tarih->SetText(DateToText(Today()));
}

void THisCikisForm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(198);
}

void THisCikisForm::tarihExit(TObject*) { EnteredDate(*tarih); }

// Runs at each change of the code, so the description follows the typing and is empty while the
// code matches no reason.
void THisCikisForm::Ayrilis_koduChange(TObject*) {
    AyrilisAcik->SetText(
        ReadText(Sql(u"SELECT GRUP_ISIM FROM CIKNEDEN WHERE GRUP_KOD=%1", Ayrilis_kodu->Text().trimmed()))
            .value_or(QString()));
}

void THisCikisForm::RaporBtn1Click(TObject* Sender) {
    const QuickExit exit{EnteredDate(*tarih), Ayrilis_kodu->Text().trimmed(), ayrilis_nedeni->Text().trimmed()};
    // Noted before the inherited handler runs, since that can change the page.
    TTabSheet* const page = OnSorguPCont->ActivePage();
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // If the list has restrictions, the clerk has entered them himself, and the quick filters don't apply.
    if (KisitLB->Items()->Count() == 0) Kolaykisitlar();
    TXQuery selection(nullptr);
    selection.SQL()->SetText(Sql(u"Select sicilno from sicilayotr Where isyeri=%1", CurrentCompany()));
    SetWhereClause_NoSheet(selection);
    // The query isn't opened here; only its text is passed on. FindLeavers and RecordExits get the
    // same text and date, so the question and the exits rest on the same selection.
    const QString numbers = selection.SQL()->Text();
    const BatchEnd end = RunBatch(*this, {.logKind = u"SICIL"_s}, [&](BatchRun& run) {
        if (AgreesToExits(FindLeavers(numbers, exit.date), exit.date)) RecordExits(run, numbers, exit);
    });
    // Shows the clerk's page again. On the first page, his next click would replace his own restrictions by the quick
    // filters.
    if (end == BatchEnd::NotRun) return OnSorguPCont->SetActivePage(page);
    Close();
}

#include "moc_his_cikis_form.cpp"
