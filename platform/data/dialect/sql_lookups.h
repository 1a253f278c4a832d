#pragma once

#include "platform/data/dialect/sql_syntax.h"

// `x IN (SELECT y …)` makes the engine list all of y, again for each row when the select depends on it. Within a
// resolved condition that only decides whether a row counts, such tests become EXISTS with y = x, which an index
// answers.
void ReplaceInByExists(SqlNodePtr& condition);
