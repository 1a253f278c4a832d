#pragma once

#include "platform/workbook/worksheet.h"

// Functions that convert cells to readable texts, and typed texts to cells.

// The value's text in the cell's number format.
QString ShownText(const CellValue& value, const CellStyle& style);

// Like ShownText, but a text for a line printer is converted to readable letters, for people and other programs.
QString ReadableText(const CellValue& value, const CellStyle& style);

// The text that a user would type to get the content of this cell.
QString EntryText(const Worksheet& sheet, CellPosition at);

// Stores a typed text in a cell. "=" begins a formula, and "'" makes the rest a text. Numbers and dates are recognized
// in the session's notation. Digits that a number would lose, such as the zeros of "00123" or the end of an account
// number, stay a text. Raises EInvalidFormula and then leaves the cell as it is.
void EnterText(Worksheet& sheet, CellPosition at, const QString& text);
// Like EnterText, but stores an invalid formula as a text, since nobody can correct it at that moment.
void EnterTextLeniently(Worksheet& sheet, CellPosition at, const QString& text);
