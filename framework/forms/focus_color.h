#pragma once

#include "platform/controls/color.h"

class TControl;
class TWinControl;

// Shows where the keys go: colours the caption of the control that has the focus.
class FocusColor {
public:
    void MoveTo(TWinControl* control, TColor color);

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
