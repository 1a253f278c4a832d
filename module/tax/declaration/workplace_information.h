#pragma once

#include "module/common/months.h"

// Writes a line for each workplace of which the month has any information, and keeps the same in MUHTABEY in the place
// of what that had of them. Raises when either fails; the table is then as it was.
void ExportWorkplaceInformation(YearMonth month, const QString& file, bool asText);
