/*
 * Builds the SQL with which a month transfer copies, updates and selects a company's rows, and
 * sends it to the database. The free functions and the condition methods return pieces of SQL that
 * are put into larger statements. CopyRows, UpdateRows and StatementBlock run their text through
 * CompanyTransfer::Execute.
 */
#include "module/period/transfer_steps.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "module/period/copied_rows.h"

namespace {

// Older programs store this day for "no exit".
SqlDate NoDate() { return {EncodeDate(1900, 1, 1)}; }

}  // namespace

// March is the number 3 in SQL Server but the text '03' elsewhere.
Raw SqlMonthOf(const QString& date) { return {Sql(IsSqlServer() ? u"MONTH(%1)" : u"TO_CHAR(%1,'MM')", Raw(date))}; }
Raw SqlYearOf(const QString& date) { return {Sql(IsSqlServer() ? u"YEAR(%1)" : u"TO_CHAR(%1,'YYYY')", Raw(date))}; }

Raw SqlAddYears(const QString& date, int years) {
    return {IsSqlServer() ? Sql(u"DATEADD(YEAR,%1,%2)", years, Raw(date))
                          : Sql(u"ADD_MONTHS(%1,%2)", Raw(date), years * 12)};
}

Raw Prefixed(const QString& prefix, QString columns) { return {prefix + columns.replace(u',', u',' + prefix)}; }

Raw PairedColumnsSql(const QString& columns, const QString& prefix, QStringView between) {
    QStringList pairs;
    for (const QString& column : columns.split(u',')) pairs.append(prefix + column + u" = O."_s + column);
    return {pairs.join(between)};
}

// IN () is a syntax error, so an empty list gives a condition that no row meets.
Raw IsAmong(QStringView column, const QStringList& numbers) {
    return {numbers.isEmpty() ? u"1 = 0"_s : Sql(u"%1 IN (%2)", Raw(column.toString()), numbers)};
}

void StatementBlock::Execute() {
    // The text is copied several times on its way to the database, and each copy of a longer text needs new memory
    // pages from the system.
    constexpr qsizetype lettersAtOnce = 8'000;
    // Emptied first, so that a failed run doesn't leave its statements to be executed again.
    const QStringList statements = std::exchange(statements_, {});
    QString text;
    for (const QString& statement : statements) {
        text += statement + u";\r\n"_s;
        // Compares addresses, so an equal text earlier in the list isn't taken for the last. Of
        // three statements with 5,000 letters, the second brings the text to 10,006 and sends
        // both, and the third goes alone.
        if (text.size() < lettersAtOnce && &statement != &statements.last()) continue;
        CompanyTransfer::Execute(Session().DataBaseType() == dtAS400 ? Sql(u"Call runblocksql(%1)", text)
                                                                     : u"Begin\r\n"_s + text + u"End;"_s);
        text.clear();
    }
}

void CompanyTransfer::Execute(const QString& statement) {
    TXQuery query(nullptr);
    query.SetLog(false);
    query.Execute(statement);
}

void CompanyTransfer::CopyRows(const QString& table, const Raw& condition) const {
    Execute(CopyRowsSql(table, condition, {{u"YIL"_s, opened.year}, {u"AY"_s, opened.month}}));
}

// O is the closed month's row and N the new one. `key` must lead to a single closed row, since
// MERGE fails if several match one N. New rows without a match stay as they are.
void CompanyTransfer::UpdateRows(const QString& table, const QString& key, const QString& columns,
                                 const Raw& condition) const {
    const Raw same = PairedColumnsSql(u"ISYERI,"_s + key, u"N."_s, u" AND ");
    const Raw rows{Sql(u"(SELECT * FROM TBL%1 WHERE %2 AND %3)", Raw(table), closed.Condition(), condition)};
    if (IsSqlServer())
        Execute(Sql(u"UPDATE N SET %2 FROM TBL%1 N INNER JOIN %3 O ON (%4) WHERE %5", Raw(table),
                    PairedColumnsSql(columns, {}, u", "), rows, same, opened.Condition(u"N")));
    else
        Execute(Sql(u"MERGE INTO TBL%1 N USING %2 O ON (%3 AND %4) WHEN MATCHED THEN UPDATE SET %5", Raw(table), rows,
                    same, opened.Condition(u"N"), PairedColumnsSql(columns, u"N."_s, u", ")));
}

void CompanyTransfer::ForEachEmployeeGroup(const QString& selectNumbers, qsizetype size,
                                           const std::function<void(const QStringList&)>& work) const {
    // All numbers are read before the first call, so `work` may change the rows they came from.
    // With a size of 100, 250 numbers make groups of 100, 100 and 50. A size of 0 would never end.
    QStringList numbers;
    for (const TXQuery& row : Rows(selectNumbers)) numbers.append(row.Field(0)->AsString());
    for (qsizetype first = 0; first < numbers.size(); first += size) work(numbers.mid(first, size));
}

Raw CompanyTransfer::HasNoExit() const { return {Sql(u"(SICIL.CIKISTAR IS NULL OR SICIL.CIKISTAR <= %1)", NoDate())}; }

// Never NULL, so that NOT can be put before it.
Raw CompanyTransfer::LeftBy(TDateTime day) const {
    // The limit is the start of the next day, so an exit stored as 31 March 15:00 still counts for
    // 31 March.
    return {Sql(u"(NOT %1 AND SICIL.CIKISTAR < %2)", HasNoExit(), SqlDate(day + 1))};
}

Raw CompanyTransfer::InNewMonth(QStringView dateColumn) const {
    return {Sql(u"(SICIL.%1 IS NOT NULL AND SICIL.%1 BETWEEN %2 AND %3)", Raw(dateColumn.toString()),
                SqlDate(opened.FirstDay()), SqlDate(opened.LastDay()))};
}

Raw CompanyTransfer::EntersInOrAfterNewMonth() const {
    return {Sql(u"(SICIL.GIRISTAR IS NOT NULL AND SICIL.GIRISTAR >= %1)", SqlDate(opened.FirstDay()))};
}

Raw CompanyTransfer::ApartFrom(const Raw& card, QStringView number) const {
    if (!girisCikisAyri) return {};
    // The parentheses keep an OR in `card` from reaching past the company filter.
    return {Sql(u" AND %1 NOT IN (SELECT SICIL.SICILNO FROM SICIL WHERE SICIL.ISYERI = %2 AND (%3))",
                Raw(number.toString()), closed.company, card)};
}

Raw CompanyTransfer::ApartFromHiresAndLeavers(QStringView number) const {
    return ApartFrom({Sql(u"%1 OR %2", EntersInOrAfterNewMonth(), LeftBy(opened.LastDay()))}, number);
}

// With March opened, somebody who left in February isn't excluded here, but is by
// ApartFromHiresAndLeavers.
Raw CompanyTransfer::ApartFromHiresAndLeaversInNewMonth(QStringView number) const {
    return ApartFrom({Sql(u"%1 OR %2", EntersInOrAfterNewMonth(), InNewMonth(u"CIKISTAR"))}, number);
}
