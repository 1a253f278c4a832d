#pragma once

#include <QHash>
#include <QStringList>

#include "module/common/row_dates.h"
#include "module/common/row_texts.h"

// Convert the data of rows to the texts that SGK's forms show.

// Returns 0 if there is no date. The database views give employees who haven't left an exit on 31.12.2078; that date
// also returns 0.
TDateTime DateOf(const TDataSet& row, QStringView column);
inline QString DateText(const TDataSet& row, QStringView column) { return DateText(DateOf(row, column)); }

QString WorkplaceNumberAsStored(const TDataSet& company);
QString QuarterOrVillage(const TDataSet& card);  // where the employee is registered as a citizen
bool IsTurkishNational(const QString& nationality);
// Insurance numbers have 15 characters and are filled with blanks at the left. An employee without a number, or with 0,
// is insured for the first time.
inline bool WasInsuredBefore(const QString& number) { return number > QString(14, u' ') + u'0'; }

// Splits a text into its letters, one for each box of a printed form. Boxes beyond the text's end get empty texts.
QStringList LettersForBoxes(const QString& text, int count);
// The code has three digits but these forms have two boxes for it, so 034 is printed as 34.
inline QStringList ProvinceLettersForBoxes(const TDataSet& company) {
    return LettersForBoxes(Text(company, u"SSK_IL").right(2), 2);
}
inline QString CrossIfTrue(bool isSet) { return isSet ? u"X"_s : QString(); }
QString PlainMonthName(int month);  // in ASCII capitals, which every printer has; throws outside 1 to 12

// Reads a table of codes. Returns the name of each code.
QHash<QString, QString> ReadCodeNames(const QString& table);
