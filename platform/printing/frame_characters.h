#pragma once

#include "platform/runtime/text.h"

class QFontMetricsF;
class QPainter;
class QRectF;

// Returns what a line printer prints for a text, since it reads the text's bytes as code page 857: "Ä" becomes a piece
// of a horizontal line, and "€" becomes "Ç". ASCII and Turkish letters stay as they are.
QString FromOem(const QString& text);
// The reverse of FromOem, for a name that is put into a text for a line printer. Without it, an "Â" in the name would
// be printed as a piece of a frame. Turkish letters stay as they are, and a letter that the printer lacks loses its
// accent.
QString ToOem(QString text);

// Whether the text contains any of ─ │ ┌ ┐ └ ┘ ├ ┤ ┬ ┴ ┼.
bool HasFrameCharacters(QStringView text);

// Draws one line of text with the painter's font and colour. A font's own frame characters would leave gaps between the
// rows, so they are drawn as lines that reach the upper and lower edge of `place`. Each is as wide as a digit.
void DrawFramedText(QPainter& painter, const QRectF& place, int alignment, const QString& text);
double FramedTextWidth(const QFontMetricsF& metrics, const QString& text);
