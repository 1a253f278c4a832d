#pragma once

#include <QIcon>

class TBitmap;

// The picture of a button. It may hold several of one width side by side: normal, disabled, pressed, down.
QIcon GlyphIcon(const TBitmap& glyph, int count);
