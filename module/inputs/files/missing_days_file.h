#pragma once

#include "module/inputs/files/text_import.h"

// Stores an entry of missing days for each line of the file. A line has company, employee, first and last date, days
// and perhaps a reason. `defaultReason` is for lines without one.
void ImportMissingDays(BatchRun& run, TextImport& file, QChar separator, const QString& defaultReason);
