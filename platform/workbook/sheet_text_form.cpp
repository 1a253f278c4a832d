/*
 * Shows a modal window with either a one-line or a many-line edit, and gives the typed text to the
 * caller's function while the window is still open.
 */
#include "platform/workbook/sheet_text_form.h"

#include "platform/controls/standard.h"
#include "platform/workbook/sheet_text_form.form.inc"

void TSheetTextForm::Ask(const Question& question, Accept accept) {
    const std::unique_ptr<TSheetTextForm> form(CreateComponent<TSheetTextForm>(nullptr));
    const bool hasLines = question.kind == Question::ManyLines;
    form->SetCaption(question.title);
    form->Request->SetCaption(question.request);
    form->Line->SetVisible(!hasLines);
    form->Lines->SetVisible(hasLines);
    if (question.kind == Question::Password) form->Line->SetPasswordChar(u"*"_s);
    form->edit_ = hasLines ? static_cast<TCustomEdit*>(form->Lines) : form->Line;
    form->edit_->SetText(question.text);
    form->accept_ = std::move(accept);
    form->SetActiveControl(form->edit_);
    form->ShowModal();
}

void TSheetTextForm::OkClick(TObject*) {
    edit_->SetFocus();
    // The window gets its ModalResult only after this call returns, so an exception skips the
    // closing.
    accept_(edit_->Text());
    ModalResult = mrOk;
}
