#include "framework/controls/zel_combo_box.h"

#include <QScopedValueRollback>
#include <algorithm>

#include "framework/controls/entry_control.h"

namespace {

const ClassRegistration<TZelComboBox> registration;

constexpr QChar Backspace(8), Paste(22), Cut(24), Escape(27);

}  // namespace

TZelComboBox::TZelComboBox(TComponent* owner) : TCustomComboBox(owner), values_(std::make_unique<TStringList>()) {
    link_->OnDataChange = [this] { ShowField(); };
    link_->OnEditingChange = [this] { LockText(DataSource() && !link_->Editing()); };
    link_->OnUpdateData = [this] { WriteField(); };
}

TZelComboBox::~TZelComboBox() = default;

void TZelComboBox::Loaded() {
    TCustomComboBox::Loaded();
    if (DataSource()) link_->Reset();  // all items and values have been loaded now
}

void TZelComboBox::ShowField() {
    const QScopedValueRollback showing(showing_, true);
    const QString value = Field() ? Field()->AsString() : QString();
    const int index = Field() ? values_->IndexOf(value) : -1;
    if (index < 0 || index >= Items()->Count()) return SetText(value);
    SetItemIndex(index);
    if (WhenDataChangeInvokeSelfChange) OnChange(this);
}

void TZelComboBox::WriteField() {
    const int index = ItemIndex();
    const bool hasValue = index >= 0 && index < values_->Count();
    Field()->SetAsString(hasValue ? (*values_)[index] : Text());
}

bool TZelComboBox::StartEditing() {
    if (!DataSource()) return true;
    const int index = ItemIndex();
    const QString text = Text();
    if (!link_->Edit()) return false;
    // If Edit() began a new record, that has emptied this control, so the user's choice is restored.
    if (Text() != text) index >= 0 ? SetItemIndex(index) : SetText(text);
    return true;
}

void TZelComboBox::Change() {
    if (showing_) return;
    if (!StartEditing()) return ShowField();
    link_->Modify();
    TCustomComboBox::Change();
}

void TZelComboBox::Select() {
    if (!StartEditing()) return ShowField();
    link_->Modify();
    TCustomComboBox::Select();
}

// Opening the list does not change the record yet. A read-only list also opens, so that the user can read it.
void TZelComboBox::DropDown() { Click(); }

void TZelComboBox::CloseUp() {
    TCustomComboBox::CloseUp();
    if (DataSource() && !link_->CanModify()) ShowField();
}

void TZelComboBox::Exit() {
    try {
        link_->UpdateRecord();
    } catch (...) {
        SelectAll();
        throw;
    }
    if (DataSource() && !link_->CanModify()) ShowField();  // arrow keys may have changed the shown item
    TCustomComboBox::Exit();
}

void TZelComboBox::KeyDown(quint16& key, TShiftState shift) {
    TCustomComboBox::KeyDown(key, shift);
    if (key == Key::Back || key == Key::Delete) StartEditing();  // the text is locked until the record is edited
    if ((key != Key::Up && key != Key::Down) || shift.alt || !DataSource() || link_->CanModify()) return;
    if (Key_UPDOWN_enable && Items()->Count() > 0)
        SetItemIndex(std::clamp(ItemIndex() + (key == Key::Up ? -1 : 1), 0, Items()->Count() - 1));
    key = Key::None;
}

void TZelComboBox::KeyPress(QChar& key) {
    TCustomComboBox::KeyPress(key);
    if (!DataSource() || key.isNull()) return;
    const bool isLetter = key >= u' ' && key <= u'\xFF';
    const bool findsItem = values_->Count() > 0;  // the field stores the item's value, never the letter
    if (isLetter && !findsItem && Field() && !Field()->IsValidChar(key)) {
        key = QChar();
    } else if (isLetter || key == Backspace || key == Paste || key == Cut) {
        StartEditing();
    } else if (key == Escape) {
        link_->Reset();
        SelectAll();
    }
}

void TZelComboBox::EnabledChanged() {
    TCustomComboBox::EnabledChanged();
    EnableLabelOf(*this);
}

#include "moc_zel_combo_box.cpp"
