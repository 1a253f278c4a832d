/*
 * Cuts equally wide pictures out of one bitmap; an empty bitmap gives a null icon.
 */
#include "platform/controls/glyph.h"

#include "platform/controls/bitmap.h"

QIcon GlyphIcon(const TBitmap& glyph, int count) {
    QIcon icon;
    if (glyph.Empty()) return icon;
    const int width = glyph.Width() / std::max(count, 1);
    const auto part = [&](int index) {
        return QPixmap::fromImage(glyph.Image().copy(index * width, 0, width, glyph.Height()));
    };
    icon.addPixmap(part(0));
    if (count > 1) icon.addPixmap(part(1), QIcon::Disabled);
    // Part 2, pressed, is left out because QIcon has no such mode.
    if (count > 3) icon.addPixmap(part(3), QIcon::Normal, QIcon::On);
    return icon;
}
