#pragma once

#include <map>

#include "framework/foundation/sql_text.h"

// Values that a copied row gets in place of the original's, by column name in capital letters.
using OtherValues = std::map<QString, SqlValue>;

// Returns the names of the table's columns in capital letters. They are read from the database, so columns of later
// versions are included. Columns that the database numbers by itself are left out.
QStringList ColumnsOf(const QString& table);

// Returns the statement that copies the rows of `table` that meet `condition`.
QString CopyRowsSql(const QString& table, const Raw& condition, const OtherValues& others);

// Deletes a year's tax table that has no brackets, since it would withhold no tax. The program creates such a table
// when a company works in a year that has none.
void DropEmptyTaxTable(const QString& table, const Raw& ofYear);
