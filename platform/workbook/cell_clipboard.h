#pragma once

#include "platform/workbook/worksheet.h"

// Copies and pastes cells. Other programs get the displayed texts, separated by tabs and line ends. Sheets of this
// program get the cells themselves, with all their digits, formulas and styles.

// What to paste of cells that were copied in this program.
struct PasteOptions {
    enum Formats { NoFormats, NumberFormats, AllFormats };

    bool formulas = true;  // if false, only their results
    Formats formats = AllFormats;
    bool columnWidths = false;
};
bool HasCopiedCells();

// References in copied formulas are adjusted to the new place. Formulas that were cut keep their references, but those
// to cells that were cut with them follow these cells.
void CopyCells(const Worksheet& sheet, const CellArea& area, bool isCut);
// Pastes at the first cell of `area`; a single copied cell fills the whole area. Returns the area that was pasted, or
// nothing if the clipboard has no text. If the cells don't fit on the sheet, it raises ESpreadSheetError and changes
// nothing.
std::optional<CellArea> PasteCells(Worksheet& sheet, const CellArea& area, const PasteOptions& options = {});
// Replaces the text that other programs get, and keeps the copied cells.
void ReplaceClipboardText(const QString& text);
