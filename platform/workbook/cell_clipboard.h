#pragma once

#include "platform/workbook/worksheet.h"

// Cells on the clipboard. Other programs get what is shown, as rows of texts parted by tabs; sheets of this program
// get the cells themselves, with all their digits, formulas and styles.

// What is taken of cells that come from a sheet of this program.
struct PasteOptions {
    enum Formats { NoFormats, NumberFormats, AllFormats };

    bool formulas = true;  // otherwise their results
    Formats formats = AllFormats;
    bool columnWidths = false;
};
bool HasCopiedCells();

// The formulas of a copy read the cells beside their new place. Those of cut cells read what they read before, or
// follow it when it was cut with them.
void CopyCells(const Worksheet& sheet, const CellArea& area, bool isCut);
// At the first cell of the area; a single cell fills all of it. Answers where they went, or nothing when the
// clipboard has no text. What does not fit on the sheet raises ESpreadSheetError and changes nothing.
std::optional<CellArea> PasteCells(Worksheet& sheet, const CellArea& area, const PasteOptions& options = {});
// Changes what other programs get and keeps the cells.
void ReplaceClipboardText(const QString& text);
