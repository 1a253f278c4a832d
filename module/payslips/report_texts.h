#pragma once

#include "platform/runtime/text.h"

class TXQuery;

// Functions that the payroll's reports share.

// The text of the status line: the time, and the code of the company or employee that is being processed.
QString WorkingOnText(const QString& code);
QString CompaniesInOtherMonthsText(const QStringList& companies);
// Returns a text by the number that the older reports use for it.
QString GetRaporText(int n);
// If the text consists only of blanks, one is kept.
QString TrimLeadingBlanks(const QString& text);
// Opens the query on the current company's rows of a table, with `withPeriod` only on those of one month. The columns
// of these conditions become the query's key.
void SetReportMasterFields(TXQuery& query, const QString& table, int year = 0, int month = 0, bool withPeriod = false);
