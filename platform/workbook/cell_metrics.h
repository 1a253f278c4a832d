#pragma once

#include "platform/workbook/worksheet.h"

class QFont;

// Functions that calculate how much room the texts of cells need, in pixels.

constexpr int CellPadding = 3;  // on both sides of a text
constexpr int NaturalZoom = 100;

QFont FontOf(const CellFont& font, int zoom = NaturalZoom);
bool Wraps(const CellStyle& style);

// For each column the width that its longest text within `area` needs, or 0 if it has none.
std::vector<int> NeededWidths(const Worksheet& sheet, const CellArea& area = WholeSheet);
// The width of a digit. Spreadsheets give the widths of columns in this unit.
double LetterWidth(const CellFont& font);
// Converts a column width that a spreadsheet file gives in letters.
inline int LettersToPixels(double letters) { return letters > 0 ? qRound(std::min(letters, 255.0) * 7 + 5) : 0; }
// The height that a row needs for large letters and wrapped texts, but at least the usual height.
int NeededHeight(const Worksheet& sheet, int row);
