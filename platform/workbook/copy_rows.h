#pragma once

#include "platform/workbook/worksheet.h"

// Copies whole rows within one workbook, with their formats, heights and merged cells, and replaces the rows at
// `destination`. Source and destination may overlap. Raises ESpreadSheetError for rows beyond the sheet.
void CopyRows(const Worksheet& from, int first, int last, Worksheet& to, int destination);
