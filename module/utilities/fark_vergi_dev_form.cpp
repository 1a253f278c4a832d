/*
 * Asks for a past month and merges its difference payroll through MergeDifference. The click
 * checks the month, has the clerk confirm, asks again if the month was merged before, and finally
 * shows the notes of the run.
 */
#include "module/utilities/fark_vergi_dev_form.h"

#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/utilities/difference_merge.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/fark_vergi_dev_form.form.inc"

namespace {

const ProgramForm<TFarkVergiDevForm> registration;

constexpr int GoOnText = 1736;
constexpr int MergedBeforeText = 1737;
constexpr int MergeAgainText = 1738;
constexpr int FailedText = 1739;

}  // namespace

void TFarkVergiDevForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    ShowMonth(CompanyMonth::Current().Shifted(-1), *Ay, *Yil);
}

void TFarkVergiDevForm::FormShow(TObject*) { PayrollSession().SetZelvar_Program(ZelPrgNo()); }

void TFarkVergiDevForm::TamamClick(TObject*) {
    // The batch shows no closing message of its own, since the handler shows one that includes the
    // notes.
    const BatchJob job = {.right = InsertOperation, .doneText = BatchJob::NoClosingMessage, .failedText = FailedText};
    // Declared outside the lambda because the notes are shown after the batch has ended.
    QString notes;
    const auto merge = [&](BatchRun& run) {
        // Refused in a message box: the dialog closes after this click, so nobody would see a note in it.
        if (!IsValidDate(Yil->AsInteger(), Ay->AsInteger(), 1)) Refuse(*Ay, u"Geçerli bir ay ve yıl giriniz."_s);
        const CompanyMonth month{{Yil->AsInteger(), Ay->AsInteger()}, CurrentCompany()};
        if (!AgreesByDefault(GetIdText(GoOnText))) return;
        const QString again =
            u"%1/%2"_s.arg(month.month).arg(month.year) + GetIdText(MergedBeforeText) + GetIdText(MergeAgainText);
        // Merging again undoes the earlier merge, hence the second question.
        if (IsDifferenceMerged(month) && !Agrees(again)) return;
        MergeDifference(run, month);
        notes = ListedNotes(run.Notes());
    };
    if (RunBatch(*this, job, merge) == BatchEnd::Done)
        ShowMessageBox(GetTextById(2048, 37) + notes, InformationMessage);
    // Set however the batch ended, so the dialog closes after a failure, too.
    ModalResult = mrOk;
}

#include "moc_fark_vergi_dev_form.cpp"
