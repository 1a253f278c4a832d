#pragma once

#include "platform/data/dialect/sql_syntax.h"

// When the select in `x IN (SELECT y …)` depends on the current row, the engine lists all values of y again for each
// row. This function replaces such tests by EXISTS with y = x, which can use an index. Call it only for a resolved
// condition that decides whether a row counts.
void ReplaceInByExists(SqlNodePtr& condition);
