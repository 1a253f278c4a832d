#pragma once

#include "platform/runtime/text.h"

class QFontMetricsF;
class QPainter;
class QRectF;

// Pages of text are written for line printers: each character stands for a byte of code page 857, so that "Ä" is a
// piece of a horizontal line and "€" is "Ç". This gives what such a printer would print. Turkish letters that were
// never converted stay as they are.
QString FromOem(const QString& text);
// The other way round, for a name that goes into such a line: its "Â" would be a piece of a frame. Turkish letters stay
// as they are, and one that the printer lacks loses its accent.
QString ToOem(QString text);

// Whether it has any of ─ │ ┌ ┐ └ ┘ ├ ┤ ┬ ┴ ┼.
bool HasFrameCharacters(QStringView text);

// One line with the painter's font and colour. A font's own frame characters leave gaps between the rows, so these
// are drawn as lines that reach the upper and lower edge of the place. Each is as wide as a digit.
void DrawFramedText(QPainter& painter, const QRectF& place, int alignment, const QString& text);
double FramedTextWidth(const QFontMetricsF& metrics, const QString& text);
