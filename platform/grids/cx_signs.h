#pragma once

#include "platform/controls/control.h"

class QColor;
class QFont;
class QPainter;

// What the parts of a grid draw alike. Signs are drawn, not written: not every font has them.

enum class CxSign { Up, Down, Right, Funnel, Cross, List };
constexpr int CxSignWidth = 14;

void DrawSign(QPainter& painter, const QRect& place, CxSign sign, const QColor& color);
// In one line, with the painter's font and pen, shortened where there is no room.
void DrawCellText(QPainter& painter, const QRect& cell, const QString& text, TControl::TAlignment alignment);
// The same in as many lines as it takes, and how high they are.
void DrawCellParagraph(QPainter& painter, const QRect& cell, const QString& text, TControl::TAlignment alignment);
int ParagraphHeight(const QFont& font, int cellWidth, const QString& text);
void DrawCellLines(QPainter& painter, const QRect& cell, const QColor& color);
