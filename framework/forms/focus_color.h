#pragma once

#include "platform/controls/color.h"

class TControl;
class TForm;
class TWinControl;

// The label that names a control: SicilNo_L for SicilNo and for its copies SicilNo__1, SicilNo__2.
TControl* FindCaptionLabel(const TForm& form, const TWinControl& control);

// Shows where the keys go: colours the caption of the control that has the focus.
class FocusColor {
public:
    void MoveTo(const TForm& form, TWinControl* control, TColor color);

private:
    struct Coloured {
        qint32 control = 0;
        TColor before = clDefault;
    };
    static void Restore(Coloured& coloured);
    static Coloured Colour(TControl* control, TColor color);

    Coloured control_;  // one with a caption of its own
    Coloured label_;
};
