#pragma once

#include "framework/controls/button_kinds.h"
#include "platform/controls/bitmap.h"

// The image on a button: one that was set, or the standard image of its button type.
class PngFace {
public:
    enum TPngOption { pngBlendOnDisabled = 1, pngGrayscaleOnDisabled = 2 };
    Q_DECLARE_FLAGS(TPngOptions, TPngOption)

    TBitmap Image;
    TPngOptions Options = pngBlendOnDisabled;
    TZelButtonType Kind = zbtnCustom;

    // Sets the button type and its image. Returns false if the button already has this type.
    bool SetButtonKind(TZelButtonType kind);
    // The image as it is and as it looks on a disabled button, side by side.
    TBitmap Glyph() const;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(PngFace::TPngOptions)
