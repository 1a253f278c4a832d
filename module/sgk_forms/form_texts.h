#pragma once

#include <QHash>
#include <QStringList>

#include "module/common/row_dates.h"
#include "module/common/row_texts.h"

// How the institution's forms put what a row holds.

// 0 for an empty date, and for the day on which the views let those leave who haven't left.
TDateTime DateOf(const TDataSet& row, QStringView column);
inline QString DateText(const TDataSet& row, QStringView column) { return DateText(DateOf(row, column)); }

QString WorkplaceNumberAsStored(const TDataSet& company);
QString QuarterOrVillage(const TDataSet& card);  // of the civil register
bool IsTurkishNational(const QString& nationality);
// The insurance number stands at the right of its 15 characters; without one, or with 0, he enters for the first time.
inline bool WasInsuredBefore(const QString& number) { return number > QString(14, u' ') + u'0'; }

// For the boxes of a picture: one text for each, empty beyond the end.
QStringList LettersForBoxes(const QString& text, int count);
// Where there are only two boxes, 034 stands as 34.
inline QStringList ProvinceLettersForBoxes(const TDataSet& company) {
    return LettersForBoxes(Text(company, u"SSK_IL").right(2), 2);
}
inline QString CrossIfTrue(bool isSet) { return isSet ? u"X"_s : QString(); }
QString PlainMonthName(int month);  // in capitals that every printer has; raises outside 1 to 12

// The names of a code table by their codes.
QHash<QString, QString> ReadCodeNames(const QString& table);
