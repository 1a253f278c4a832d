#pragma once

#include "platform/runtime/text.h"

class TXQuery;

// What the payroll's reports share.

// For the status line: the time, and the code of the company or employee whose turn it is.
QString WorkingOnText(const QString& code);
QString CompaniesInOtherMonthsText(const QStringList& companies);
// The texts of the older reports have numbers of their own.
QString GetRaporText(int n);
// Of blanks alone, one stays.
QString TrimLeadingBlanks(const QString& text);
// Opens the query on the current company's rows of a table, of one month if so wished, with these columns as its key.
void SetReportMasterFields(TXQuery& query, const QString& table, int year = 0, int month = 0, bool withPeriod = false);
