#pragma once

#include "framework/foundation/sql_text.h"
#include "module/common/parameter_row.h"

// Several columns of a row as one text of a report or a form.
QString JoinedColumns(const TDataSet& row, std::initializer_list<QStringView> columns, QStringView between = u" ");
QString IdentityNumberOf(const TDataSet& card);  // a citizen's number, or else a foreigner's
// The same number as an SQL expression, NULL if the card has none. `card` is the table or alias in the statement.
Raw IdentityNumberExpression(const QString& card);
inline QString StreetOf(const TDataSet& company) { return JoinedColumns(company, {u"CADDE", u"SOKAK", u"KAPINO"}); }
inline QString AddressOf(const TDataSet& company) {
    return JoinedColumns(company, {u"CADDE", u"SOKAK", u"KAPINO", u"ILCE", u"IL"});
}
