#pragma once

#include "module/common/months.h"

// Writes a line for each workplace that has any information for the month, and replaces its row in MUHTABEY by the same
// data. Returns the name under which the file was saved. Throws if the file or the table can't be written; the table
// then stays unchanged.
QString ExportWorkplaceInformation(YearMonth month, const QString& file, bool asText);
