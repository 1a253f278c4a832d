#pragma once

#include <span>

#include "platform/data/driver.h"

struct sqlite3_context;
struct sqlite3_stmt;
struct sqlite3_value;

// Convert between variants and SQLite's values.
void BindValue(sqlite3_stmt* statement, int position, const Variant& value);
void BindText(sqlite3_stmt* statement, int position, QStringView text);
Variant ColumnValue(sqlite3_stmt* statement, int column);  // with the type in which it is stored
Variant ColumnValue(sqlite3_stmt* statement, int column, TFieldType type);
Variant ArgumentValue(sqlite3_value* value);
void SetResult(sqlite3_context* context, const Variant& value);
