#include "framework/forms/focus_color.h"

#include "framework/controls/entry_control.h"
#include "platform/controls/check_box.h"
#include "platform/controls/font.h"
#include "platform/controls/win_control.h"
#include "platform/runtime/handles.h"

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

void FocusColor::MoveTo(TWinControl* control, TColor color) {
    Restore(control_);
    Restore(label_);
    if (!control) return;
    const bool hasCaption = dynamic_cast<TCheckBox*>(control) || dynamic_cast<TRadioButton*>(control);
    if (hasCaption) control_ = Colour(control, color);
    label_ = Colour(FindLabelOf(*control), color);
}
