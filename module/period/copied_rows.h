#pragma once

#include <map>

#include "framework/foundation/sql_text.h"

// Columns, in capitals, that a copy doesn't take from its original.
using OtherValues = std::map<QString, SqlValue>;

// The statement that stores the table's rows that meet the condition once more. It takes the columns from the table
// itself, so that those of a later version come along; the database fills one that is left out.
QString CopyRowsSql(const QString& table, const Raw& condition, const OtherValues& others,
                    QStringView omittedColumn = {});

// Somebody who only passes through a year leaves an empty tax table there, which would withhold no tax.
void DropEmptyTaxTable(const QString& table, const Raw& ofYear);
