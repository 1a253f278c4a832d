/*
 * Shows a field as a checked, unchecked or gray box and writes the user's choice back. When the
 * field changes, the link's OnDataChange sets the state that FieldState works out. A toggle by key
 * or mouse must first get edit mode from the link, Click then marks the link as modified, and Exit
 * has the link write the state through WriteField.
 */
#include "platform/data_controls/db_check_box.h"

#include <QCheckBox>
#include <QKeyEvent>
#include <QScopedValueRollback>

namespace {

const ClassRegistration<TDBCheckBox> registration;

bool ContainsValue(const QString& values, const QString& value) {
    const auto parts = QStringView(values).split(u';');
    return std::ranges::any_of(parts, [&](QStringView part) { return SameName(part.trimmed(), value.trimmed()); });
}

bool IsToggleEvent(const QEvent& event) {
    if (event.type() == QEvent::KeyPress) return static_cast<const QKeyEvent&>(event).key() == Qt::Key_Space;
    return event.type() == QEvent::MouseButtonPress &&
           static_cast<const QMouseEvent&>(event).button() == Qt::LeftButton;
}

}  // namespace

TDBCheckBox::TDBCheckBox(TComponent* owner) : TCheckBox(owner) {
    link_->OnDataChange = [this] {
        // The flag is true only while SetState runs, so Click can tell a state set from the field
        // from a click by the user.
        const QScopedValueRollback showing(isShowingField_, true);
        SetState(FieldState());
    };
    link_->OnUpdateData = [this] { WriteField(); };
}

TCheckBox::TCheckBoxState TDBCheckBox::FieldState() const {
    const TField* field = Field();
    // A text found in both lists counts as checked, because ValueChecked is searched first.
    if (!field) return cbUnchecked;
    if (field->DataType == ftBoolean) return field->IsNull() ? cbGrayed : field->AsBoolean() ? cbChecked : cbUnchecked;
    const QString value = field->AsString();
    return ContainsValue(ValueChecked, value)     ? cbChecked
           : ContainsValue(ValueUnchecked, value) ? cbUnchecked
                                                  : cbGrayed;
}

void TDBCheckBox::WriteField() {
    // Needs a connected field, since the pointer is used unchecked.
    TField& field = *Field();
    if (State() == cbGrayed) return field.Clear();
    if (field.DataType == ftBoolean) return field.SetAsBoolean(Checked());
    field.SetAsString((Checked() ? ValueChecked : ValueUnchecked).section(u';', 0, 0).trimmed());
}

void TDBCheckBox::Click() {
    if (isShowingField_) return;
    link_->Modify();
    TCheckBox::Click();
}

void TDBCheckBox::Exit() {
    link_->UpdateRecord();
    TCheckBox::Exit();
}

bool TDBCheckBox::HandleWidgetEvent(QEvent& event) {
    // Returning true swallows the event, so the box doesn't toggle when the link refuses edit
    // mode.
    return TCheckBox::HandleWidgetEvent(event) || (IsToggleEvent(event) && !link_->Edit());
}

#include "moc_db_check_box.cpp"
