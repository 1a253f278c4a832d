#pragma once

#include "platform/workbook/worksheet.h"

// Between cells and the texts that people read and type.

// With the cell's number format.
QString ShownText(const CellValue& value, const CellStyle& style);

// The same for people and other programs, who don't read the bytes of a line printer.
QString ReadableText(const CellValue& value, const CellStyle& style);

// What one would type to get this cell.
QString EntryText(const Worksheet& sheet, CellPosition at);

// "=" begins a formula; a number or a date in the session's notation is one; "'" makes the rest a text. Digits that
// a number would not keep, as the zeros of "00123" or the end of an account number, stay a text.
// Raises EInvalidFormula and leaves the cell as it is.
void EnterText(Worksheet& sheet, CellPosition at, const QString& text);
// The same where nobody can correct it: a wrong formula is a text.
void EnterTextLeniently(Worksheet& sheet, CellPosition at, const QString& text);
