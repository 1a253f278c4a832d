#include "framework/controls/zel_bit_button.h"

#include <QPushButton>

#include "framework/foundation/command_switches.h"

namespace {
const ClassRegistration<TZelBitButton> registration;
}

void TZelBitButton::UpdateGlyph() {
    TBitmap glyph = face_.Glyph();
    SetNumGlyphs(2);
    SetGlyph(&glyph);
}

void TZelBitButton::SetPngImage(TBitmap* image) {
    face_.Image.Assign(image);
    UpdateGlyph();
}

void TZelBitButton::SetPngOptions(TPngOptions options) {
    face_.Options = options;
    UpdateGlyph();
}

void TZelBitButton::SetZelButtonType(TZelButtonType kind) {
    if (!face_.SetButtonKind(kind)) return;
    if (kind != zbtnCustom) {
        SetKind(bkCustom);
        if (HasCommandSwitch(u"NOTHEME"_s)) HelpKeyword = u"-999"_s;  // the button keeps its font and image
    }
    // These types look like the window's main button. Whether Enter presses the button from any control depends only on
    // Default.
    if (kind == zbtnOk || kind == zbtnReport || kind == zbtnRun) static_cast<QPushButton*>(Widget())->setDefault(true);
    UpdateGlyph();
}

#include "moc_zel_bit_button.cpp"
