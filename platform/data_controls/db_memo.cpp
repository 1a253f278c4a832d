/*
 * Binds a memo to a text field. ShowField loads the text, Change asks the link for edit mode, and
 * Exit has the link write the whole text back.
 */
#include "platform/data_controls/db_memo.h"

#include <QScopedValueRollback>

namespace {
const ClassRegistration<TDBMemo> registration;
}

TDBMemo::TDBMemo(TComponent* owner) : TCustomMemo(owner) {
    link_->OnDataChange = [this] { ShowField(); };
    link_->OnUpdateData = [this] { Field()->SetAsString(Text()); };
    ShowField();
}

void TDBMemo::SetReadOnly(bool readOnly) {
    link_->SetReadOnly(readOnly);
    TCustomMemo::SetReadOnly(!link_->CanModify());
}

void TDBMemo::ShowField() {
    TCustomMemo::SetReadOnly(!link_->CanModify());
    // Without the flag, loading a record would look like typing and would put the record into edit
    // mode.
    const QScopedValueRollback showing(isShowingField_, true);
    SetText(Field() ? Field()->AsString() : QString());
}

void TDBMemo::Exit() {
    link_->UpdateRecord();
    TCustomMemo::Exit();
}

void TDBMemo::Change() {
    if (isShowingField_ || AcceptChange(*this)) TCustomMemo::Change();
}

void TDBMemo::KeyPress(QChar& key) {
    TCustomMemo::KeyPress(key);
    if (key != u'\x1B') return;
    // Escape drops the typed text and shows the field again.
    link_->Reset();
    key = QChar();
}

#include "moc_db_memo.cpp"
