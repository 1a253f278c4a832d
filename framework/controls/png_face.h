#pragma once

#include "framework/controls/button_kinds.h"
#include "platform/controls/bitmap.h"

// The image on a button: given, or that of a usual kind of button.
class PngFace {
public:
    enum TPngOption { pngBlendOnDisabled = 1, pngGrayscaleOnDisabled = 2 };
    Q_DECLARE_FLAGS(TPngOptions, TPngOption)

    TBitmap Image;
    TPngOptions Options = pngBlendOnDisabled;
    TZelButtonType Kind = zbtnCustom;

    // False when it is of that kind already.
    bool SetButtonKind(TZelButtonType kind);
    // The image as it is and as it looks on a disabled button, side by side.
    TBitmap Glyph() const;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(PngFace::TPngOptions)
