#pragma once

#include "platform/data/dialect/sql_syntax.h"

// Of a resolved select that gives one row for each group: a column that has no one value there. The engine would take
// that of any row; a server refuses. Null when there is none.
const SqlNode* FindUngroupedColumn(const SqlSelect& select);
