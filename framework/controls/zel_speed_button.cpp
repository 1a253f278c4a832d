#include "framework/controls/zel_speed_button.h"

#include "platform/controls/action.h"
#include "platform/controls/image_list.h"

namespace {
const ClassRegistration<TZelSpeedButton> registration;
}

void TZelSpeedButton::ShowFace() {
    TBitmap glyph = face_.Glyph();
    SetNumGlyphs(2);
    SetGlyph(&glyph);
}

void TZelSpeedButton::SetPngImage(TBitmap* image) {
    face_.Image.Assign(image);
    imageOfAction_ = false;
    ShowFace();
}

void TZelSpeedButton::SetPngOptions(TPngOptions options) {
    face_.Options = options;
    ShowFace();
}

void TZelSpeedButton::SetZelButtonType(TZelButtonType kind) {
    if (face_.TakeKind(kind)) ShowFace();
}

void TZelSpeedButton::ActionChanged(TAction& action) {
    TSpeedButton::ActionChanged(action);
    const TImageList* const images = action.ActionList() ? action.ActionList()->Images() : nullptr;
    const TBitmap* const image = images ? images->Image(action.ImageIndex()) : nullptr;
    if (!image || !(face_.Image.Empty() || imageOfAction_)) return;
    face_.Image = *image;
    imageOfAction_ = true;
    ShowFace();
}

#include "moc_zel_speed_button.cpp"
