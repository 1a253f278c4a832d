#pragma once

#include "platform/data/dialect/sql_syntax.h"

// In a resolved select that returns one row for each group, finds a column that may have several values in a group. The
// engine would return any of them, but SQL Server raises an error. Returns null when there is no such column.
const SqlNode* FindUngroupedColumn(const SqlSelect& select);
