#include "framework/forms/focus_color.h"

#include "platform/controls/check_box.h"
#include "platform/controls/font.h"
#include "platform/controls/form.h"
#include "platform/controls/frame.h"
#include "platform/controls/group_box.h"
#include "platform/runtime/handles.h"

TControl* FindCaptionLabel(const TForm& form, const TWinControl& control) {
    const TWinControl* parent = control.Parent();
    const bool isGroupButton = dynamic_cast<const TGroupButton*>(&control);
    QString name = isGroupButton && parent ? parent->Name() : control.Name();
    if (name.isEmpty()) return nullptr;
    constexpr int copyMark = 3;
    if (name.contains(u"__") && name.back().isDigit()) name.chop(copyMark);
    const TComponent& owner = dynamic_cast<const TFrame*>(parent) ? static_cast<const TComponent&>(*parent) : form;
    return dynamic_cast<TControl*>(owner.FindComponent(name + u"_L"_s));
}

void FocusColor::Restore(Coloured& coloured) {
    if (auto* control = ObjectOf<TControl>(coloured.control)) control->Font()->SetColor(coloured.before);
    coloured = {};
}

FocusColor::Coloured FocusColor::Colour(TControl* control, TColor color) {
    if (!control) return {};
    const Coloured coloured{HandleOf(control), control->Font()->Color()};
    control->Font()->SetColor(color);
    return coloured;
}

void FocusColor::MoveTo(const TForm& form, TWinControl* control, TColor color) {
    Restore(control_);
    Restore(label_);
    if (!control) return;
    const bool hasCaption = dynamic_cast<TCheckBox*>(control) || dynamic_cast<TRadioButton*>(control);
    if (hasCaption) control_ = Colour(control, color);
    label_ = Colour(FindCaptionLabel(form, *control), color);
}
