#pragma once

#include "platform/data/driver.h"

// The error numbers of SQL Server. The embedded database uses them too, because callers check for them.
constexpr int SqlSyntax = 102;
constexpr int SqlUnclosedQuote = 105;
constexpr int SqlUnclosedComment = 113;
constexpr int SqlNestedTooDeeply = 191;
constexpr int SqlUnknownColumn = 207;
constexpr int SqlUnknownTable = 208;
constexpr int SqlAmbiguousColumn = 209;
constexpr int SqlWrongValueCount = 213;
constexpr int SqlBadDate = 241;
constexpr int SqlBadNumber = 245;
constexpr int SqlManyRowsInSubselect = 512;
constexpr int SqlMissingValue = 515;
constexpr int SqlViolatedReference = 547;
constexpr int SqlLockTimeOut = 1222;
constexpr int SqlDuplicateIndexKey = 2601;
constexpr int SqlDuplicateKey = 2627;
constexpr int SqlUnknownProcedure = 2812;
constexpr int SqlNotUnderstood = 40000;         // valid for SQL Server, but not supported by the embedded engine
constexpr int SqlWritesToTwoDatabases = 40001;  // not supported either: one transaction that writes to both databases
constexpr int SqlOverflow = 8115;
constexpr int SqlNotGrouped = 8120;
constexpr int SqlTextTooLong = 8152;
constexpr int SqlDivisionByZero = 8134;
constexpr int SqlRaisedByDatabase = 50000;

[[noreturn]] void RaiseSqlError(int nativeError, const QString& description);

// Removes blanks at the end of a text that is too long for its column. If it still doesn't fit, raises an error.
QStringView FitToColumnSize(QStringView text, int size, QStringView column);

// Returns the number, or raises an error when it is infinite or no number.
double RequireFiniteNumber(double number);

// Returns the SQL state that belongs to an error number.
QString SqlStateOf(int nativeError);

// Describes a place in a statement by its line and column and the text around it.
QString QuoteSqlPlace(QStringView text, qsizetype from, qsizetype length);
