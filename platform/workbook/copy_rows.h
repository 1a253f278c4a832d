#pragma once

#include "platform/workbook/worksheet.h"

// Whole rows within one workbook, with their formats, heights and merged cells, in the place of what was there.
// The two stretches may overlap. Raises ESpreadSheetError for rows beyond the sheet.
void CopyRows(const Worksheet& from, int first, int last, Worksheet& to, int destination);
