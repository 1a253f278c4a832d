#pragma once

#include "platform/workbook/worksheet.h"

class QFont;

// How much room the texts of cells take, in pixels.

constexpr int CellPadding = 3;  // on both sides of a text
constexpr int NaturalZoom = 100;

QFont FontOf(const CellFont& font, int zoom = NaturalZoom);
bool Wraps(const CellStyle& style);

// For each column what its longest text within the area needs, or 0 when it has none.
std::vector<int> NeededWidths(const Worksheet& sheet, const CellArea& area = WholeSheet);
// That of a digit: the unit in which spreadsheets give the widths of columns.
double LetterWidth(const CellFont& font);
// Of a column whose width a spreadsheet file gives in letters.
inline int LettersToPixels(double letters) { return letters > 0 ? qRound(std::min(letters, 255.0) * 7 + 5) : 0; }
// For large letters and wrapped texts; never less than the usual height.
int NeededHeight(const Worksheet& sheet, int row);
