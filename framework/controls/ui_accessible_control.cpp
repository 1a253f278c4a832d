#include "framework/controls/ui_accessible_control.h"

#include <QAccessibleWidget>
#include <QCoreApplication>
#include <QWidget>

#include "framework/foundation/command_switches.h"
#include "platform/components/guarded.h"
#include "platform/controls/standard.h"
#include "platform/runtime/exceptions.h"

namespace {

bool IsSwitchedOn() {
    static const bool on = HasCommandSwitch(u"UIAUTOMATION"_s);
    return on;
}

QAccessible::Role RoleOf(TUIAccessibleControl::Type type) {
    switch (type) {
        case TUIAccessibleControl::Edit: return QAccessible::EditableText;
        case TUIAccessibleControl::ComboBox: return QAccessible::ComboBox;
        case TUIAccessibleControl::Button: return QAccessible::Button;
        default: return QAccessible::Client;
    }
}

// The same for the desktop's accessibility services.
class AccessibleWidget : public QAccessibleWidget {
public:
    AccessibleWidget(QWidget& widget, std::unique_ptr<TUIAccessibleControl> control)
        : QAccessibleWidget(&widget, RoleOf(control->ControlType())), control_(std::move(control)) {}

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

private:
    std::unique_ptr<TUIAccessibleControl> control_;
};

QAccessibleInterface* MakeInterface(const QString& /*className*/, QObject* object) {
    auto* const widget = qobject_cast<QWidget*>(object);
    auto* const control = widget ? dynamic_cast<TWinControl*>(TControl::Of(widget)) : nullptr;
    if (!control || control->Widget() != widget) return nullptr;
    auto accessible = TUIAccessibleControl::CreateAccesibleObject(control);
    return accessible ? new AccessibleWidget(*widget, std::move(accessible)) : nullptr;
}

void OfferInterfaces() {
    if (IsSwitchedOn()) QAccessible::installFactory(MakeInterface);
}
Q_COREAPP_STARTUP_FUNCTION(OfferInterfaces)

}  // namespace

std::unique_ptr<TUIAccessibleControl> TUIAccessibleControl::CreateAccesibleObject(TWinControl* AComponent) {
    if (!IsSwitchedOn() || !AComponent) return nullptr;
    auto accessible = std::make_unique<TUIAccessibleControl>(*AComponent);
    const bool takesEntries = accessible->ControlType() != Other || dynamic_cast<TCustomListBox*>(AComponent) ||
                              dynamic_cast<TDateTimePicker*>(AComponent) || AComponent->inherits("TStrGrid");
    return takesEntries ? std::move(accessible) : nullptr;
}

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
    return component_.Tag > 0 ? component_.Name() + u'_' + QString::number(component_.Tag) : component_.Name();
}

QString TUIAccessibleControl::AutomationId() const { return component_.Name(); }
QString TUIAccessibleControl::ClassName() const { return component_.ClassName(); }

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
    if (auto* edit = dynamic_cast<TCustomEdit*>(&component_)) {
        edit->SetText(value);
    } else if (auto* box = dynamic_cast<TCustomComboBox*>(&component_)) {
        if (box->Style() != TCustomComboBox::csDropDownList) return;
        const int index = int(box->Items()->ToList().indexOf(value));
        if (index >= 0) box->SetItemIndex(index);
    } else if (auto* box = dynamic_cast<TCheckBox*>(&component_)) {
        box->SetChecked(SameName(value.trimmed(), u"True") || ParseFloat(value).value_or(0) != 0);
    }
}
