#pragma once

#include "platform/workbook/workbook_files.h"

// Writes a workbook for the user, and tells him what the format had no room for.
void WriteSpreadsheetFile(const Workbook& book, const QString& fileName, const WriteOptions& options = {});
