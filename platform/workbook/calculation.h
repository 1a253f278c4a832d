#pragma once

#include "platform/workbook/cell_value.h"

class CellFormula;
class SheetCell;
class Worksheet;

// Formulas are calculated when their value is asked for, and keep it as long as the workbook's edition lasts.
// Writing a report therefore costs nothing for its totals, however many there are.

// Calculates first whatever the formula reads. The chain may be as long as the sheet.
const CellValue& Calculate(const Worksheet& sheet, const CellFormula& formula);

// For functions: all that they read has been calculated, unless it is waiting for themselves.
CellValue CalculatedValue(const Worksheet& sheet, const SheetCell& cell);
