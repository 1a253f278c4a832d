#pragma once

#include "framework/reports/report_selection.h"

class TStrings;
class TXQuery;

// A user's restrictions and sorting as SQL.

// Adds the restrictions to a statement: with AND if that has a WHERE, otherwise as its WHERE. Call it before GROUP BY
// and ORDER BY are added.
void BuildWhereClauseFromArray(TStrings& sql, const ReportSelection& selection);
// Adds the user's sorting behind the ORDER BY of the statement, without the fields that are already there.
void BuildOrderByClauseFromArray(TXQuery& query, const ReportSelection& selection);

// Returns a condition that compares `column` with `value`, which is SQL; for a range it is two values joined by AND.
// Employee numbers are texts, but those made of digits are compared as numbers, so that 10 lies between 4 and 58.
QString ColumnCondition(const QString& column, int kind, const QString& value);

// Converts what the user typed to SQL. Raises EConvertError for an invalid date or number.
QString FormatRestrictionValue(int fieldType, const QString& value);
// Converts SQL back to what the user typed: a single value, the two of a range or all of a list.
QStringList ReadRestrictionValues(int fieldType, const QString& sql);

// Returns a condition for the records of a view that have the tag; `tag` is an SQL literal. If the key columns of the
// view are unknown, no record meets it.
QString BuildHashtagFilter(const QString& viewName, const QString& tag);

// Whether values of this type are edited and compared as days.
bool IsDayFieldType(int fieldType);
