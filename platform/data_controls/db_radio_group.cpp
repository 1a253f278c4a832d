/*
 * Keeps a group of radio buttons and a field in step. ShowField turns the field's text into an
 * item index, Click turns the chosen index into value_, and the link writes value_ on Exit.
 */
#include "platform/data_controls/db_radio_group.h"

#include <QScopedValueRollback>

namespace {
const ClassRegistration<TDBRadioGroup> registration;
}

TDBRadioGroup::TDBRadioGroup(TComponent* owner) : TCustomRadioGroup(owner), values_(std::make_unique<TStringList>()) {
    link_->OnDataChange = [this] { ShowField(); };
    link_->OnUpdateData = [this] { Field()->SetAsString(value_); };
    values_->OnChange = [this](TObject*) { ShowField(); };
}

QString TDBRadioGroup::ValueOf(int index) const {
    if (index < 0) return {};
    // With one line in Values and two items, item 0 stores that line and item 1 its own caption.
    return index < values_->Count() ? (*values_)[index] : (*Items())[index];
}

void TDBRadioGroup::ShowField() {
    const QString value = Field() ? Field()->AsString() : QString();
    // Searches backwards, so the last of equal values wins, and -1 remains if none matches.
    int index = Items()->Count() - 1;
    while (index >= 0 && ValueOf(index) != value) --index;
    {
        const QScopedValueRollback showing(isShowingField_, true);
        SetItemIndex(index);
    }
    SetValue(value);
}

void TDBRadioGroup::SetValue(const QString& value) {
    // value_ is replaced before OnChange runs, so handlers read the new value.
    if (std::exchange(value_, value) != value) OnChange(this);
}

void TDBRadioGroup::Click() {
    if (isShowingField_) return;
    if (!link_->Edit()) return ShowField();
    link_->Modify();
    SetValue(ValueOf(ItemIndex()));
    TCustomRadioGroup::Click();
}

void TDBRadioGroup::Exit() {
    link_->UpdateRecord();
    TCustomRadioGroup::Exit();
}

#include "moc_db_radio_group.cpp"
