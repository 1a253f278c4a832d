#pragma once

#include <functional>

#include "module/common/months.h"
#include "module/common/workplace_number.h"

class TDataSet;

// What all declarations to the institution do alike.

constexpr int CommonTextsModule = 255;
QString DeclarationDoneText();
QString NobodyToDeclareText();
QString IncompleteCredentialsText();

// "1234.50"; in the old currency as short as it can be.
QString FormatDeclarationAmount(double amount, QChar decimalMark = u'.');
QString PlainNumber(double number);  // "30", "7.5"

// The 21 characters of a file's head: each part stands at the right of its own place.
QString PaddedRegistrationNumber(const WorkplaceNumber& number);
QString SubcontractorNumber(const WorkplaceNumber& number);  // three digits, "000" for what is no number
QString WorkplaceAddress(const TDataSet& company);

// The company as it was registered in that month; its card when the month has left no row.
QString CompanyOfMonthSql(const QString& company, int year, int month);

// For ORDER BY, of cards under the name E. The choice is that of the selection form.
QString SortingColumns(int sorting);

// The rows have ISYERI and SICILNO, and nothing of theirs is written. Shows them as it goes; an error names the
// employee.
void ForEachSelectedEmployee(const QString& select, const std::function<void(const QString&)>& show,
                             const std::function<void(const TDataSet&)>& work);
