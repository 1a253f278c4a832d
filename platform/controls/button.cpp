#include "platform/controls/button.h"

#include <QPushButton>

#include "platform/components/guarded.h"
#include "platform/controls/action.h"
#include "platform/controls/form.h"

namespace {

const ClassRegistration<TButton> registration;

QPushButton& Shown(const TControl& button) { return static_cast<QPushButton&>(*button.Widget()); }

}  // namespace

TCustomButton::TCustomButton(TComponent* owner) : TWinControl(owner, new QPushButton, true) {
    Shown(*this).setAutoDefault(false);
    QObject::connect(&Shown(*this), &QPushButton::clicked, this, [this] { Guarded([this] { Click(); }); });
}

QString TCustomButton::Caption() const { return Shown(*this).text(); }
void TCustomButton::SetCaption(const QString& caption) { Shown(*this).setText(caption); }

void TCustomButton::SetDefault(bool on) {
    default_ = on;
    Shown(*this).setDefault(on);
}

void TCustomButton::Click() {
    // Before the handler: that may still change its mind.
    if (TForm* form = ParentForm(); form && ModalResult != mrNone) form->ModalResult = ModalResult;
    TWinControl::Click();
}

void TCustomButton::ActionChanged(TAction& action) {
    TWinControl::ActionChanged(action);
    SetCaption(action.Caption());
}

#include "moc_button.cpp"
