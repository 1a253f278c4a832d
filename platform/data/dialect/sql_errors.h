#pragma once

#include "platform/data/driver.h"

// The errors that a server would give, under its numbers: upper floors search for them.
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
constexpr int SqlNotUnderstood = 40000;         // valid on a server, unknown to the embedded engine
constexpr int SqlWritesToTwoDatabases = 40001;  // likewise: one transaction writes to both
constexpr int SqlOverflow = 8115;
constexpr int SqlNotGrouped = 8120;
constexpr int SqlTextTooLong = 8152;
constexpr int SqlDivisionByZero = 8134;
constexpr int SqlRaisedByDatabase = 50000;

[[noreturn]] void RaiseSqlError(int nativeError, const QString& description);

// A text is wider than its column; blanks at the end do not count. Gives what fits.
QStringView FitToColumnSize(QStringView text, int size, QStringView column);

// Infinity is an error, not an amount.
double RequireFiniteNumber(double number);

// The state that belongs to a number.
QString SqlStateOf(int nativeError);

// "… yakınında" with line and column, and the stretch of text that stands there.
QString QuoteSqlPlace(QStringView text, qsizetype from, qsizetype length);
