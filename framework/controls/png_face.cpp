#include "framework/controls/png_face.h"

#include <QImage>
#include <QPainter>

#include "framework/controls/resource_images.h"

bool PngFace::SetButtonKind(TZelButtonType kind) {
    if (kind == Kind) return false;
    Kind = kind;
    if (kind != zbtnCustom) ZelvarResourceObj().GetPNGImage(Image, GlyphNameOf(kind));
    return true;
}

TBitmap PngFace::Glyph() const {
    if (Image.Empty()) return {};
    QImage both(Image.Width() * 2, Image.Height(), QImage::Format_ARGB32_Premultiplied);
    both.fill(Qt::transparent);
    QPainter painter(&both);
    painter.drawImage(0, 0, Image.Image());
    if (Options & pngBlendOnDisabled) painter.setOpacity(0.4);
    painter.drawImage(Image.Width(), 0, Options & pngGrayscaleOnDisabled ? Image.Gray().Image() : Image.Image());
    painter.end();
    return TBitmap(both);
}
