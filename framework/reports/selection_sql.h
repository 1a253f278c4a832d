#pragma once

#include "framework/reports/report_selection.h"

class TStrings;
class TXQuery;

// A user's restrictions and sorting as SQL.

// Behind a statement that has a condition they follow with AND; so this comes before GROUP BY and ORDER BY are added.
void BuildWhereClauseFromArray(TStrings& sql, const ReportSelection& selection);
// Behind the statement's own sorting, without the fields which that has.
void BuildOrderByClauseFromArray(TXQuery& query, const ReportSelection& selection);

// The value, or the two of a range, stands there as in SQL. Employees have texts for numbers; of those made of digits
// the longer one is the greater, so that 10 lies between 4 and 58.
QString ColumnCondition(const QString& column, int kind, const QString& value);

// What the user typed, as it stands in SQL. Raises EConvertError for what is no date or no number.
QString FormatRestrictionValue(int fieldType, const QString& value);
// The other way round, for one value, the two of a range or all of a list.
QStringList ReadRestrictionValues(int fieldType, const QString& sql);

// The records of a view that have the tag, which is a literal. None where the view's key is not known.
QString BuildHashtagFilter(const QString& viewName, const QString& tag);

// Edited and compared as a day.
bool IsDayFieldType(int fieldType);
