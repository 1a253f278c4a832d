#pragma once

#include "platform/workbook/workbook_files.h"

// Writes a workbook and tells the user which parts of the page set-up the file format can't store.
void WriteSpreadsheetFile(const Workbook& book, const QString& fileName, const WriteOptions& options = {});
