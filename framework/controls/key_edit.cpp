#include "framework/controls/key_edit.h"

#include "framework/controls/typed_date.h"
#include "platform/controls/form.h"

namespace {
const ClassRegistration<TKeyEdit> registration;
}

// Another record's key stands ready to be typed over.
TKeyEdit::TKeyEdit(TComponent* owner) : TDBNEdit(owner) {
    link_->OnDataChange = [this, show = link_->OnDataChange] {
        show();
        if (Focused()) SelectAll();
    };
}

void TKeyEdit::SetValue(const QString& text) {
    SetFocus();
    if (ParentForm()->ActiveControl() != this) return;  // the field before it did not let go
    SetText(text);
    ParentForm()->FinishActiveControl();
}

void TKeyEdit::Exit() {
    if (IsMasked() && !IsBlank()) {  // a date, which may be typed in part
        AlignDigits();
        if (EditText().contains(u'_')) SetText(CompletedDate(EditText()));
    }
    typed_ = Text().trimmed();
    TDBNEdit::Exit();
}

#include "moc_key_edit.cpp"
