#pragma once

#include "platform/data/dialect/sql_syntax.h"

// When a select asks for one employee, SQL Server builds its derived tables for that employee only, but the engine
// would build them for all employees. So this function copies the conditions that fix a column's value into the derived
// tables of a resolved select.
void NarrowDerivedTables(SqlSelect& select);
