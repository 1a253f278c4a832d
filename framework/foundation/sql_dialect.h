#pragma once

#include "platform/data/field_type.h"
#include "platform/runtime/date_time.h"

// Parts of SQL that differ between databases, written for the session's database. Texts and dates in a statement are
// written by these functions.

bool IsSqlServer();  // otherwise Oracle

// Writes a text as an SQL value: 'O''Neil'
QString QuotedSQLStr(QStringView text);
QString DoubleQuotes(const QString& text);

// Write dates as the database reads them. A date of 0 or less counts as no date, and gives an empty text or ''.
QString GetDBDateFormat();
QString DateToDBStr(TDateTime date);
QString DateToSQL(bool withTime, TDateTime date);
// Convert dates between the user's short format and that of the database. The first function raises EConvertError for
// an invalid date, the others return an empty text.
QString DBDateStrFromText(const QString& text);
QString DBDateStrToDisplay(const QString& text);
QString ParseDateByDBFormat(const QString& text);

bool IsNumericFieldType(int fieldType);
bool IsDateTimeFieldType(int fieldType);

// Returns the value that means "nothing" in a column of that type. Where it replaces a NULL, Oracle needs a text that
// is not empty.
QString GetEmptyValueSQL(int fieldType, bool forNullSubstitute);
QString GetNullSQL();
QString IsNullSQL(const QString& expression, int fieldType);
QString GetIsNullFunc();
QString FieldValueToSQL(const QString& value, int fieldType, bool forNullSubstitute);

QString GetConcatOp();
QString GetDboPrefix();
// Returns the name of a table in another database of the same server.
QString GetCrossDBTableName(const QString& database, const QString& table);

// Treat upper and lower case as the database does: only Oracle tells them apart.
QString UpperCaseForDB(const QString& text);
int CompareTextDB(const QString& a, const QString& b);

// Returns the suite's own number for the version of SQL Server: 1 for version 8, up to 9 for version 15 and later ones.
// Returns 0 for other databases.
int GetSqlServerMajorVersion();
