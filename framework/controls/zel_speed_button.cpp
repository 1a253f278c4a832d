/*
 * Builds the button's glyph from its PngFace again after the image, the options or the button type
 * has changed.
 */
#include "framework/controls/zel_speed_button.h"

#include "platform/controls/image_list.h"

namespace {
const ClassRegistration<TZelSpeedButton> registration;
}

void TZelSpeedButton::UpdateGlyph() {
    TBitmap glyph = face_.Glyph();
    // The bitmap holds two pictures side by side.
    SetNumGlyphs(2);
    SetGlyph(&glyph);
}

void TZelSpeedButton::SetPngImage(TBitmap* image) {
    face_.Image.Assign(image);
    UpdateGlyph();
}

void TZelSpeedButton::SetPngOptions(TPngOptions options) {
    face_.Options = options;
    UpdateGlyph();
}

void TZelSpeedButton::SetZelButtonType(TZelButtonType kind) {
    if (face_.SetButtonKind(kind)) UpdateGlyph();
}

#include "moc_zel_speed_button.cpp"
