#pragma once

#include "platform/data/dialect/sql_syntax.h"

// A server that is asked for one employee builds a derived table for that employee alone; the engine would build it
// for all of them, each time. Hands the values that a resolved select fixes down into its derived tables.
void NarrowDerivedTables(SqlSelect& select);
