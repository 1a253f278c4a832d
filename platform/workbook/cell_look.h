#pragma once

#include "platform/printing/page.h"
#include "platform/workbook/cell_style.h"
#include "platform/workbook/cell_value.h"

// What is drawn in the same way on the screen and on paper.

std::vector<PageBox> BackgroundOf(const CellStyle& style, const QRectF& cell);
std::vector<PageLine> BordersOf(const CellStyle& style, const QRectF& cell);
// Returns the toolkit's flags for horizontal and vertical alignment.
int AlignmentOf(const CellStyle& style, const CellValue& value);
