#pragma once

#include "platform/controls/control.h"

class QColor;
class QFont;
class QPainter;

// Drawing functions that all parts of a grid use. Signs are drawn as shapes, because not every font contains them.

enum class CxSign { Up, Down, Right, Funnel, Cross, List };
constexpr int CxSignWidth = 14;

void DrawSign(QPainter& painter, const QRect& place, CxSign sign, const QColor& color);
// Draws a text in one line, with the painter's font and pen. The text is shortened if it doesn't fit.
void DrawCellText(QPainter& painter, const QRect& cell, const QString& text, TControl::TAlignment alignment);
// DrawCellParagraph wraps the text to as many lines as it needs, and ParagraphHeight returns their height.
void DrawCellParagraph(QPainter& painter, const QRect& cell, const QString& text, TControl::TAlignment alignment);
int ParagraphHeight(const QFont& font, int cellWidth, const QString& text);
void DrawCellLines(QPainter& painter, const QRect& cell, const QColor& color);
