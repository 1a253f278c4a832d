/*
 * Presents entry controls to Qt's accessibility framework, so that other programs can read and
 * fill them. Qt passes a widget to the factory MakeInterface(), which has CreateAccesibleObject()
 * choose whether the control is offered and wraps the result in an AccessibleWidget. That class
 * answers Qt's questions from the TUIAccessibleControl that it owns. Changes of the value, even of
 * a single letter, end in SetValue(). Without the command switch no factory is installed.
 */
#include "framework/controls/ui_accessible_control.h"

#include <QAccessibleWidget>
#include <QComboBox>

#include "framework/foundation/command_switches.h"
#include "framework/foundation/shell.h"
#include "platform/components/guarded.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_bound.h"
#include "platform/runtime/exceptions.h"

namespace {

bool IsSwitchedOn() { return HasCommandSwitch(u"UIAUTOMATION"_s); }

QAccessible::Role RoleOf(TUIAccessibleControl::Type type) {
    switch (type) {
        case TUIAccessibleControl::Edit: return QAccessible::EditableText;
        case TUIAccessibleControl::ComboBox: return QAccessible::ComboBox;
        case TUIAccessibleControl::Button: return QAccessible::Button;
        // Tab, Group and Other have no role of their own here.
        default: return QAccessible::Client;
    }
}

// Offers a control to the desktop's accessibility services. Some of them read and set its value as a whole, others as a
// text of letters.
class AccessibleWidget : public QAccessibleWidget,
                         public QAccessibleTextInterface,
                         public QAccessibleEditableTextInterface {
public:
    // The base class is initialized before control_, so the type is read while `control` still
    // holds the object.
    AccessibleWidget(QWidget& widget, std::unique_ptr<TUIAccessibleControl> control)
        : QAccessibleWidget(&widget, RoleOf(control->ControlType())), control_(std::move(control)) {}

    // Only edits and combo boxes are offered as text. The casts are needed because each base class
    // has its own address in the object, and the caller gets a bare void pointer.
    void* interface_cast(QAccessible::InterfaceType type) override {
        const bool hasText = role() == QAccessible::EditableText || role() == QAccessible::ComboBox;
        if (hasText && type == QAccessible::TextInterface) return static_cast<QAccessibleTextInterface*>(this);
        if (hasText && type == QAccessible::EditableTextInterface)
            return static_cast<QAccessibleEditableTextInterface*>(this);
        return QAccessibleWidget::interface_cast(type);
    }

    QString text(QAccessible::Text kind) const override {
        if (kind == QAccessible::Name) return control_->Name();
        return kind == QAccessible::Value ? control_->Value() : QAccessibleWidget::text(kind);
    }
    void setText(QAccessible::Text kind, const QString& text) override {
        if (kind == QAccessible::Value) Guarded([&] { control_->SetValue(text); });
    }
    QAccessible::State state() const override {
        QAccessible::State state = QAccessibleWidget::state();
        state.readOnly = control_->IsReadOnly();
        return state;
    }

    int characterCount() const override { return int(control_->Value().size()); }
    QString text(int start, int end) const override { return control_->Value().mid(start, end - start); }
    // Builds the whole new value and sets it at once: replacing 1 to 3 of "abcd" by "x" sets
    // "axd". Deleting is the case of an empty text, and inserting the case of an empty range.
    void replaceText(int start, int end, const QString& text) override {
        setText(QAccessible::Value, control_->Value().replace(start, end - start, text));
    }
    void deleteText(int start, int end) override { replaceText(start, end, {}); }
    void insertText(int at, const QString& text) override { replaceText(at, at, text); }

    // Caret, selection and letter positions are not offered. The functions from here on report
    // none and ignore requests to change them.
    int selectionCount() const override { return 0; }
    void selection(int, int* start, int* end) const override { *start = *end = 0; }
    void addSelection(int, int) override {}
    void removeSelection(int) override {}
    void setSelection(int, int, int) override {}
    int cursorPosition() const override { return 0; }
    void setCursorPosition(int) override {}
    QRect characterRect(int) const override { return {}; }
    int offsetAtPoint(const QPoint&) const override { return -1; }
    void scrollToSubstring(int, int) override {}
    QString attributes(int, int* start, int* end) const override {
        *start = *end = 0;
        return {};
    }

private:
    std::unique_ptr<TUIAccessibleControl> control_;
};

QAccessibleInterface* MakeInterface(const QString& /*className*/, QObject* object) {
    auto* const widget = qobject_cast<QWidget*>(object);
    auto* const control = widget ? dynamic_cast<TWinControl*>(TControl::Of(widget)) : nullptr;
    // Accepts only the control's own widget, not another one for which Of() gives the same
    // control. For null Qt goes on to the next factory.
    if (!control || control->Widget() != widget) return nullptr;
    auto accessible = TUIAccessibleControl::CreateAccesibleObject(control);
    // Qt takes ownership of the returned interface and deletes it.
    return accessible ? new AccessibleWidget(*widget, std::move(accessible)) : nullptr;
}

}  // namespace

void TUIAccessibleControl::OfferToDesktop() {
    if (IsSwitchedOn()) QAccessible::installFactory(MakeInterface);
}

std::unique_ptr<TUIAccessibleControl> TUIAccessibleControl::CreateAccesibleObject(TWinControl* AComponent) {
    if (!IsSwitchedOn() || !AComponent) return nullptr;
    auto accessible = std::make_unique<TUIAccessibleControl>(*AComponent);
    // List boxes, date pickers and TStrGrid are let in even if their type is Other. The grid is
    // recognized by its class name, so its header is not needed here.
    const bool takesEntries = accessible->ControlType() != Other || dynamic_cast<TCustomListBox*>(AComponent) ||
                              dynamic_cast<TDateTimePicker*>(AComponent) || AComponent->inherits("TStrGrid");
    // The move must be written out, because a conditional expression would otherwise try to copy
    // the unique_ptr.
    return takesEntries ? std::move(accessible) : nullptr;
}

// The first match decides. A check box counts as a Button, yet Value() and SetValue() still treat
// it as a box with a state.
TUIAccessibleControl::Type TUIAccessibleControl::ControlType() const {
    const TWinControl* const control = &component_;
    if (dynamic_cast<const TCustomEdit*>(control)) return Edit;
    if (dynamic_cast<const TCustomComboBox*>(control)) return ComboBox;
    if (dynamic_cast<const TCustomButton*>(control) || dynamic_cast<const TCheckBox*>(control)) return Button;
    if (dynamic_cast<const TCustomGroupBox*>(control)) return Group;
    return dynamic_cast<const TPageControl*>(control) ? Tab : Other;
}

QString TUIAccessibleControl::Name() const {
    if (const auto* box = dynamic_cast<const TCheckBox*>(&component_); box && !box->Caption().isEmpty())
        return box->Caption();
    // A component "edtCode" with Tag 3 is named "edtCode_3". A Tag of 0 or less adds nothing.
    return component_.Tag > 0 ? component_.Name() + u'_' + QString::number(component_.Tag) : component_.Name();
}

QString TUIAccessibleControl::AutomationId() const { return component_.Name(); }
QString TUIAccessibleControl::ClassName() const { return component_.ClassName(); }

// A disabled control counts as read-only whatever its kind. SetValue() relies on this and then
// does nothing.
bool TUIAccessibleControl::IsReadOnly() const {
    const auto* const edit = dynamic_cast<const TCustomEdit*>(&component_);
    return !component_.Enabled() || (edit && edit->ReadOnly());
}

QString TUIAccessibleControl::Value() const {
    if (const auto* edit = dynamic_cast<const TCustomEdit*>(&component_))
        return edit->PasswordChar().isEmpty() ? edit->Text() : QString();
    if (const auto* box = dynamic_cast<const TCustomComboBox*>(&component_)) return box->Text();
    if (const auto* box = dynamic_cast<const TCheckBox*>(&component_)) return Variant(box->Checked()).ToText();
    return {};
}

void TUIAccessibleControl::SetValue(const QString& value) {
    if (IsReadOnly()) return;
    TryFocusControl(&component_);  // leaving the control later checks the value as if it had been typed
    // A control bound to a field needs its data in edit state before the value changes. If Edit()
    // fails, the value stays as it is. A link without a field does not stop the change.
    if (TFieldDataLink* const link = DataLinkOf(&component_); link && link->Field() && !link->Edit()) return;
    if (auto* edit = dynamic_cast<TCustomEdit*>(&component_)) {
        edit->SetText(value);
    } else if (auto* box = dynamic_cast<TCustomComboBox*>(&component_)) {
        // Only a list without free typing is set, and only to a text that is one of its items. Any
        // other value is dropped without an error.
        if (box->Style() != TCustomComboBox::csDropDownList) return;
        const int index = int(box->Items()->ToList().indexOf(value));
        if (index < 0) return;
        box->SetItemIndex(index);
        // Qt emits activated() only for a choice made by the user, not for an index set by code.
        // It is emitted by hand so that whatever reacts to a choice runs here too.
        Q_EMIT static_cast<QComboBox*>(box->Widget())->activated(index);
    } else if (auto* box = dynamic_cast<TCheckBox*>(&component_)) {
        // Besides "True", any number other than 0 checks the box. A text that is neither, such as
        // "abc", unchecks it.
        box->SetChecked(SameName(value.trimmed(), u"True") || ParseFloat(value).value_or(0) != 0);
    }
}
