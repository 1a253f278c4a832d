#include "platform/controls/check_box.h"

#include <QCheckBox>
#include <QRadioButton>

#include "platform/components/guarded.h"

namespace {

const ClassRegistration<TCheckBox> checkBox;
const ClassRegistration<TRadioButton> radioButton;

// A check box that code can set to gray. The user can choose gray only with `allowsGray`; a click on a gray box always
// checks it.
class CheckWidget : public QCheckBox {
public:
    CheckWidget() { setTristate(); }
    bool allowsGray = false;

protected:
    void nextCheckState() override {
        const Qt::CheckState state = checkState();
        setCheckState(state == Qt::Checked                   ? Qt::Unchecked
                      : state == Qt::Unchecked && allowsGray ? Qt::PartiallyChecked
                                                             : Qt::Checked);
    }
};

CheckWidget& Box(const TCheckBox& control) { return static_cast<CheckWidget&>(*control.Widget()); }
QRadioButton& Radio(const TRadioButton& control) { return static_cast<QRadioButton&>(*control.Widget()); }

}  // namespace

TCheckBox::TCheckBox(TComponent* owner) : TWinControl(owner, new CheckWidget, true) {
    QObject::connect(&Box(*this), &QCheckBox::stateChanged, this, [this] {
        if (!IsLoading()) Guarded([this] { Click(); });
    });
}

QString TCheckBox::Caption() const { return Box(*this).text(); }
void TCheckBox::SetCaption(const QString& caption) { Box(*this).setText(caption); }

TCheckBox::TCheckBoxState TCheckBox::State() const {
    const Qt::CheckState state = Box(*this).checkState();
    return state == Qt::Checked ? cbChecked : state == Qt::PartiallyChecked ? cbGrayed : cbUnchecked;
}
void TCheckBox::SetState(TCheckBoxState state) {
    Box(*this).setCheckState(state == cbChecked  ? Qt::Checked
                             : state == cbGrayed ? Qt::PartiallyChecked
                                                 : Qt::Unchecked);
}

bool TCheckBox::AllowGrayed() const { return Box(*this).allowsGray; }
void TCheckBox::SetAllowGrayed(bool allow) { Box(*this).allowsGray = allow; }

TControl::TAlignment TCheckBox::Alignment() const {
    return Box(*this).layoutDirection() == Qt::RightToLeft ? taRightJustify : taLeftJustify;
}
void TCheckBox::SetAlignment(TAlignment alignment) {
    Box(*this).setLayoutDirection(alignment == taRightJustify ? Qt::RightToLeft : Qt::LeftToRight);
}

TRadioButton::TRadioButton(TComponent* owner) : TWinControl(owner, new QRadioButton, true) {
    QObject::connect(&Radio(*this), &QRadioButton::toggled, this, [this](bool checked) {
        if (checked && !IsLoading()) Guarded([this] { Click(); });
    });
}

QString TRadioButton::Caption() const { return Radio(*this).text(); }
void TRadioButton::SetCaption(const QString& caption) { Radio(*this).setText(caption); }

bool TRadioButton::Checked() const { return Radio(*this).isChecked(); }
void TRadioButton::SetChecked(bool checked) {
    // Qt would otherwise refuse to uncheck the only checked button of a group.
    if (!checked) Radio(*this).setAutoExclusive(false);
    Radio(*this).setChecked(checked);
    Radio(*this).setAutoExclusive(true);
}

// Tab stops only at the checked button of a group, or at the first one if none is checked. The arrow keys lead to the
// others.
bool TRadioButton::IsTabStop() const {
    if (!TWinControl::IsTabStop() || !Parent()) return TWinControl::IsTabStop();
    const TRadioButton* stop = nullptr;
    for (const TControl* control : Parent()->Controls()) {
        const auto* button = qobject_cast<const TRadioButton*>(control);
        if (button && button->CanFocus() && (!stop || button->Checked())) stop = button;
    }
    return stop == this;
}

#include "moc_check_box.cpp"
