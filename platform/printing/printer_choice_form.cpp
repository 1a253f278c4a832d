/*
 * Fills one window for two dialogs and stores the answers when OK is clicked. Ask shows either the
 * job's fields or the orientation, depending on whether it gets a job. OkClick writes the numbers
 * into that job, and the printer and orientation into Printer().
 */
#include "platform/printing/printer_choice_form.h"

#include "platform/controls/standard.h"
#include "platform/printing/printer.h"
#include "platform/printing/printer_choice_form.form.inc"

namespace {

int ReadNumberBetween(TEdit& edit, int least, int most) {
    bool isNumber = false;
    const int number = edit.Text().trimmed().toInt(&isNumber);
    if (isNumber && number >= least && number <= most) return number;
    // The focus moves to the wrong field before the error is raised, so that the user can correct
    // it there.
    edit.SetFocus();
    throw EConvertError(u"%1 ile %2 arasında bir sayı giriniz."_s.arg(least).arg(most));
}

}  // namespace

bool TPrinterChoiceForm::Ask(TPrintDialog* job) {
    const std::unique_ptr<TPrinterChoiceForm> form(CreateComponent<TPrinterChoiceForm>(nullptr));
    const QStringList printers = Printer().Printers();
    for (const QString& name : printers) form->Queue->Items()->Add(name);
    // A chosen printer that has been removed gives -1, so the first in the list is selected
    // instead.
    if (!printers.isEmpty()) form->Queue->SetItemIndex(std::max(int(printers.indexOf(Printer().Name())), 0));
    form->Queue->SetEnabled(!printers.isEmpty());
    form->NoPrinter->SetVisible(printers.isEmpty());
    // The items must be in the order of TPrinterOrientation, because OkClick casts the index back.
    form->Orientation->SetItemIndex(Printer().Orientation);
    form->Orientation->SetVisible(!job);
    form->Job->SetVisible(job);
    form->job_ = job;
    if (job) {
        form->SetCaption(u"Yazdır"_s);
        form->FromPage->SetText(QString::number(job->FromPage));
        form->ToPage->SetText(QString::number(job->ToPage));
        form->Copies->SetText(QString::number(job->Copies));
    }
    return form->ShowModal() == mrOk;
}

void TPrinterChoiceForm::OkClick(TObject*) {
    constexpr int mostCopies = 999;
    if (job_) {
        job_->FromPage = ReadNumberBetween(*FromPage, 1, job_->MaxPage);
        // FromPage must be read first, as it is the lower limit here: with 10 pages and FromPage
        // 4, ToPage may be 4 to 10.
        job_->ToPage = ReadNumberBetween(*ToPage, job_->FromPage, job_->MaxPage);
        job_->Copies = ReadNumberBetween(*Copies, 1, mostCopies);
    }
    Printer().SetName(Queue->Text());
    Printer().Orientation = TPrinterOrientation(Orientation->ItemIndex());
    ModalResult = mrOk;
}
