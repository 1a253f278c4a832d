#pragma once

#include "platform/data/field_type.h"
#include "platform/runtime/date_time.h"

// The pieces of SQL that differ between databases, for the session's own. Every value goes into a statement
// through these.

bool IsSqlServer();  // otherwise Oracle

// 'O''Neil'
QString QuotedSQLStr(QStringView text);
QString DoubleQuotes(const QString& text);

// Dates as the database reads them. A date of 0 or less is none: an empty text, or ''.
QString GetDBDateFormat();
QString DateToDBStr(TDateTime date);
QString DateToSQL(bool withTime, TDateTime date);
// Between the user's short dates and the database's. The first raises EConvertError for what is no date, the
// others answer an empty text.
QString DBDateStrFromText(const QString& text);
QString DBDateStrToDisplay(const QString& text);
QString ParseDateByDBFormat(const QString& text);

bool IsNumericFieldType(int fieldType);
bool IsDateTimeFieldType(int fieldType);

// What stands for "nothing" in a column of that type; in a null substitute Oracle needs a text with something in it.
QString GetEmptyValueSQL(int fieldType, bool forNullSubstitute);
QString GetNullSQL();
QString IsNullSQL(const QString& expression, int fieldType);
QString GetIsNullFunc();
QString FieldValueToSQL(const QString& value, int fieldType, bool forNullSubstitute);

QString GetConcatOp();
QString GetDboPrefix();
// The table of another database of the server.
QString GetCrossDBTableName(const QString& database, const QString& table);

// As the database compares: case counts on Oracle only.
QString UpperCaseForDB(const QString& text);
int CompareTextDB(const QString& a, const QString& b);

// The version of the SQL Server as the suite counts it: 1 is version 8, 9 is version 15 and all after it. 0 on other
// databases.
int GetSqlServerMajorVersion();
