#include "framework/controls/key_edit.h"

#include "framework/controls/typed_date.h"
#include "platform/controls/form.h"

namespace {
const ClassRegistration<TKeyEdit> registration;
}

// When another record is shown while the edit has the focus, its key is selected, so that typing replaces it.
TKeyEdit::TKeyEdit(TComponent* owner) : TDBNEdit(owner) {
    link_->OnDataChange = [this, show = link_->OnDataChange] {
        show();
        if (Focused()) SelectAll();
    };
}

void TKeyEdit::SetValue(const QString& text) {
    SetFocus();
    if (ParentForm()->ActiveControl() != this) return;  // the previous field refused to lose the focus
    SetText(text);
    ParentForm()->FinishActiveControl();
}

void TKeyEdit::Exit() {
    if (IsMasked() && !IsBlank()) {  // completes a partly typed date
        AlignDigits();
        if (EditText().contains(u'_')) SetText(CompletedDate(EditText()));
    }
    typed_ = Text().trimmed();
    TDBNEdit::Exit();
}

#include "moc_key_edit.cpp"
