#pragma once

#include <functional>

#include "module/common/months.h"
#include "module/common/workplace_number.h"

class TDataSet;

// Functions that all declarations to SGK share.

constexpr int CommonTextsModule = 255;
// Says that the work is done, and where the written files are. Names as many files as a message has room for.
QString DeclarationDoneText(const QStringList& files = {});
QString NobodyToDeclareText();
QString IncompleteCredentialsText();

// Formats an amount with two decimals, as "1234.50". Amounts in the old currency get only the decimals that they need.
QString FormatDeclarationAmount(double amount, QChar decimalMark = u'.');
QString PlainNumber(double number);  // "30" or "7.5"

// The workplace's SGK number as the 21 characters at the head of a file. Short parts are filled with blanks at their
// left.
QString PaddedRegistrationNumber(const WorkplaceNumber& number);
QString SubcontractorNumber(const WorkplaceNumber& number);  // three digits, "000" if it isn't a number
QString WorkplaceAddress(const TDataSet& company);

// Selects the company's row as it was stored for that month, or its current card when the month has no row.
QString CompanyOfMonthSql(const QString& company, int year, int month);

// Columns for an ORDER BY over employees' cards that are named E in the statement. `sorting` is the index of the
// sorting chosen in the selection form.
QString SortingColumns(int sorting);

// Calls `work` for each row of `select`, which must have ISYERI and SICILNO. `work` may not write data of these
// employees. `show` gets the current employee as progress text. Errors name the employee.
void ForEachSelectedEmployee(const QString& select, const std::function<void(const QString&)>& show,
                             const std::function<void(const TDataSet&)>& work);
