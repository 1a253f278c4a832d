#pragma once

#include "framework/controls/png_face.h"
#include "platform/controls/button.h"

// A push button with an image: one that was set, or the standard image of its button type. The type sets neither the
// caption nor the modal result.
class TZelBitButton : public TBitBtn {
    Q_OBJECT
    Q_PROPERTY(TBitmap* PngImage READ PngImage WRITE SetPngImage)
    Q_PROPERTY(TPngOptions PngOptions READ PngOptions WRITE SetPngOptions)
    Q_PROPERTY(TZelButtonType ZelButtonType READ ZelButtonType WRITE SetZelButtonType)

public:
    using TPngOptions = PngFace::TPngOptions;

    explicit TZelBitButton(TComponent* owner = nullptr) : TBitBtn(owner) {}

    TBitmap* PngImage() { return &face_.Image; }
    void SetPngImage(TBitmap* image);
    TPngOptions PngOptions() const { return face_.Options; }
    void SetPngOptions(TPngOptions options);
    TZelButtonType ZelButtonType() const { return face_.Kind; }
    void SetZelButtonType(TZelButtonType kind);

private:
    void UpdateGlyph();

    PngFace face_;
};
