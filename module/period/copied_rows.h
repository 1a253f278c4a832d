#pragma once

#include <map>

#include "framework/foundation/sql_text.h"

// Values that a copied row gets in place of the original's, by column name in capital letters.
using OtherValues = std::map<QString, SqlValue>;

// Returns the statement that copies the rows of `table` that meet `condition`. It reads the column names from the
// database, so columns of later versions are copied too. The database itself fills `omittedColumn`.
QString CopyRowsSql(const QString& table, const Raw& condition, const OtherValues& others,
                    QStringView omittedColumn = {});

// Deletes a year's tax table that has no brackets, since it would withhold no tax. The program creates such a table
// when a company works in a year that has none.
void DropEmptyTaxTable(const QString& table, const Raw& ofYear);
