#pragma once

#include "platform/controls/color.h"

class TControl;
class TWinControl;

// Shows which control has the focus, by colouring its caption.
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

    Coloured control_;  // set only for a control with its own caption
    Coloured label_;
};
