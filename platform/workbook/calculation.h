#pragma once

#include "platform/workbook/cell_value.h"

class CellFormula;
class SheetCell;
class Worksheet;

// A formula is calculated when its value is read, and keeps the result until the workbook's revision changes. So the
// totals of a report cost no time while it is being written, however many there are.

// First calculates the formulas that this one reads. It doesn't recurse, so a chain of formulas may be as long as the
// sheet.
const CellValue& Calculate(const Worksheet& sheet, const CellFormula& formula);

// Returns a cell's value for a function in a formula. The cell has already been calculated. Only if it depends on that
// formula itself, the result is a cycle error.
CellValue CalculatedValue(const Worksheet& sheet, const SheetCell& cell);
