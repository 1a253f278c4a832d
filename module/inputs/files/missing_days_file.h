#pragma once

#include "module/inputs/files/text_import.h"

// Lines of company, employee, first and last date, days and perhaps a reason, each of which becomes an entry of missing
// days. `defaultReason` is for those without one.
void ImportMissingDays(BatchRun& run, TextImport& file, QChar separator, const QString& defaultReason);
