#pragma once

#include "platform/runtime/text.h"

class TcxGridTableView;

// Write the visible columns of the rows that the filter leaves, with the titles of groups and all footers: numbers as
// numbers, dates as dates and codes with their zeros, so that a spreadsheet can go on with them. Raise EStreamError
// when the file cannot be written.

void ExportGridToXlsx(const TcxGridTableView& view, const QString& fileName);
void ExportGridToHtml(const TcxGridTableView& view, const QString& fileName);
void ExportGridToText(const TcxGridTableView& view, const QString& fileName);
