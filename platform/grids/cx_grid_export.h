#pragma once

#include "platform/runtime/text.h"

class TcxGridTableView;

// Export the visible columns of all records that pass the filter, with group titles and all footers. Numbers stay
// numbers, dates stay dates and codes keep their zeros, so that a spreadsheet can use them. Raise EStreamError if the
// file can't be written.

void ExportGridToXlsx(const TcxGridTableView& view, const QString& fileName);
void ExportGridToHtml(const TcxGridTableView& view, const QString& fileName);
void ExportGridToText(const TcxGridTableView& view, const QString& fileName);
