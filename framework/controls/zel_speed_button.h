#pragma once

#include "framework/controls/png_face.h"
#include "platform/controls/speed_button.h"

// A button that never gets the focus. It shows an image that was set, or the standard image of its button type.
class TZelSpeedButton : public TSpeedButton {
    Q_OBJECT
    Q_PROPERTY(TBitmap* PngImage READ PngImage WRITE SetPngImage)
    Q_PROPERTY(TPngOptions PngOptions READ PngOptions WRITE SetPngOptions)
    Q_PROPERTY(TZelButtonType ZelButtonType READ ZelButtonType WRITE SetZelButtonType)

public:
    using TPngOptions = PngFace::TPngOptions;

    explicit TZelSpeedButton(TComponent* owner = nullptr) : TSpeedButton(owner) {}

    TBitmap* PngImage() { return &face_.Image; }
    void SetPngImage(TBitmap* image);
    // How the image looks while the button is disabled.
    TPngOptions PngOptions() const { return face_.Options; }
    void SetPngOptions(TPngOptions options);
    TZelButtonType ZelButtonType() const { return face_.Kind; }
    void SetZelButtonType(TZelButtonType kind);

private:
    void UpdateGlyph();

    PngFace face_;
};
