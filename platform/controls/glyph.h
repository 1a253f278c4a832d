#pragma once

#include <QIcon>

class TBitmap;

// Makes the icon of a button. `glyph` may contain `count` pictures of one width side by side: normal, disabled,
// pressed, down.
QIcon GlyphIcon(const TBitmap& glyph, int count);
