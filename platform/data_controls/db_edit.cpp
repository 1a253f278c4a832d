/*
 * Binds a masked edit to a field. The link calls ShowField to load the text, Change puts the
 * record into edit mode, and Exit makes the link call WriteField. While entered_ is true, an
 * editable field is shown as its plain value instead of its display text.
 */
#include "platform/data_controls/db_edit.h"

namespace {
const ClassRegistration<TDBEdit> registration;
}

TDBEdit::TDBEdit(TComponent* owner) : TCustomMaskEdit(owner) {
    link_->OnDataChange = [this] { ShowField(); };
    link_->OnUpdateData = [this] { WriteField(); };
    ShowField();
}

void TDBEdit::SetReadOnly(bool readOnly) {
    link_->SetReadOnly(readOnly);
    TCustomMaskEdit::SetReadOnly(!link_->CanModify());
}

void TDBEdit::ShowField() {
    const TField* field = Field();
    TCustomMaskEdit::SetReadOnly(!link_->CanModify());
    SetEditMask(field ? field->EditMask : QString());
    if (!field) return SetText({});
    // A length of 0 counts as unset. Once a length is set, later calls leave it alone.
    if (MaxLength() == 0 && field->IsText() && !field->IsBlob()) SetMaxLength(field->Size);
    SetAlignment(field->IsNumber() ? taRightJustify : taLeftJustify);
    const QString shown = field->DisplayText();
    SetText(entered_ && link_->CanModify() && !shown.isEmpty() ? field->AsString() : shown);
    if (AutoSelect && Focused() && !link_->Editing()) SelectAll();  // so that typing replaces the new record's value
}

void TDBEdit::WriteField() {
    AlignDigits();
    ValidateEdit();
    // A masked edit without typed characters writes "", not the literals of its mask.
    Field()->SetAsString(IsMasked() && IsBlank() ? QString() : Text());
}

void TDBEdit::Enter() {
    entered_ = true;
    if (!link_->Modified()) link_->Reset();  // otherwise the user still has to correct a refused text
    TCustomMaskEdit::Enter();
}

void TDBEdit::Exit() {
    try {
        // If this throws, entered_ stays true and the base class doesn't run its exit.
        link_->UpdateRecord();
    } catch (...) {
        SelectAll();
        throw;
    }
    // Cleared before Reset, so that ShowField goes back to the display text.
    entered_ = false;
    link_->Reset();
    TCustomMaskEdit::Exit();
}

void TDBEdit::Change() {
    if (AcceptChange(*this)) TCustomMaskEdit::Change();
}

void TDBEdit::KeyPress(QChar& key) {
    TCustomMaskEdit::KeyPress(key);
    if (key == u'\x1B') {
        link_->Reset();
        SelectAll();
        key = QChar();
    }
    // Control characters pass unchecked, and so does a key that was cleared above.
    if (!key.isPrint()) return;
    if (const TField* field = Field(); field && !field->IsValidChar(key)) key = QChar();
}

#include "moc_db_edit.cpp"
