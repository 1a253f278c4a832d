#pragma once

#include "platform/printing/page.h"
#include "platform/workbook/cell_style.h"
#include "platform/workbook/cell_value.h"

// What the screen and the paper draw alike.

std::vector<PageBox> BackgroundOf(const CellStyle& style, const QRectF& cell);
std::vector<PageLine> BordersOf(const CellStyle& style, const QRectF& cell);
// The toolkit's flags, across and down.
int AlignmentOf(const CellStyle& style, const CellValue& value);
