/*
 * Holds the steps that surround the writing of payroll lines: finding out who has a line of an
 * item, wording the note about those who have none, and settling the wage rounding of many
 * employees.
 */
#include "module/inputs/line_writes.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/engine/lines/wage_rounding.h"

namespace {

enum TextNo { NoSuchLineText = 1511 };

}  // namespace

QSet<QString> EmployeesWithLine(const CompanyMonth& month, ItemKey item) {
    QSet<QString> employees;
    for (const TXQuery& line :
         Rows(Sql(u"SELECT SICILNO FROM PUANTAJ WHERE %1 AND %2", month.Condition(), item.Condition())))
        employees.insert(DatabaseKey(Text(line, u"SICILNO")));
    return employees;
}

QString MissingLineText(ItemKey item) { return item.Caption() + u' ' + GetIdText(NoSuchLineText); }

QString MissingLineNote(const QString& employee, ItemKey item) {
    return u"Personel %1: %2"_s.arg(employee, MissingLineText(item));
}

// Works through the list in groups, so 1200 employees take three calls with 500, 500 and 200
// numbers. An empty list makes no call.
void SettleWageRoundingOf(const CompanyMonth& month, const QStringList& employees) {
    constexpr qsizetype longestList = 500;  // one of the servers accepts no more than a thousand
    for (qsizetype first = 0; first < employees.size(); first += longestList)
        SettleWageRounding(month, Sql(u"P.SICILNO IN (%1)", employees.mid(first, longestList)));
}
