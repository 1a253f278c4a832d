/*
 * Reads, calculates and writes single payroll lines. ItemLines loads one item's lines with a
 * single query, so later lookups by employee need no database access. EmployeeStatements gathers
 * statements and sends them as one block.
 */
#include "module/utilities/payroll_lines.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/engine/gross_up/gross_up.h"

QString NotInPayrollText(ItemKey item) { return u"bu ayın puantajında %1 kalemi yok."_s.arg(ShortCaption(item)); }

ItemLines::ItemLines(const CompanyMonth& month, ItemKey item) {
    // If an employee has several rows, the one read last stays in the map.
    for (const TXQuery& line : Rows(Sql(u"SELECT SICILNO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1 AND %2",
                                        month.Condition(), item.Condition())))
        lines_[Text(line, u"SICILNO").trimmed()] = LineAmounts::OfRow(line);
}

// Trims the number as the constructor does, so padded numbers match. The pointer leads into the
// map and is valid only while this object lives.
const LineAmounts* ItemLines::Of(const QString& employee) const {
    const auto found = lines_.find(employee.trimmed());
    return found == lines_.end() ? nullptr : &found->second;
}

puantaj_record CalculateEmployeeMonth(const TDataSet& SicilAy, const TBordroGlobalQueries& queries) {
    puantaj_record Pj;
    CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = Text(SicilAy, u"SICILNO")});
    return Pj;
}

LineAmounts CalculateAmounts(const TDataSet& SicilAy, const TDataSet& definition, const LineAmounts& values, Wage wage,
                             const TDataSet& Sirket) {
    return CalculateAmountsOfLine({definition, SicilAy, SicilAy, definition, Sirket}, values, wage,
                                  Count(Sirket, u"HESAPLANDI") != 0);
}

void EmployeeStatements::Add(const QString& employee, const QString& statement) {
    // With a size of 2, the third Add first sends the two waiting statements and then starts a new
    // block.
    if (statements_.size() >= size_) Send();
    if (statements_.isEmpty()) first_ = employee;
    last_ = employee;
    statements_.append(statement);
}

void EmployeeStatements::Send() {
    if (statements_.isEmpty()) return;
    try {
        // The list is emptied before the database is called, so a failed block isn't sent again.
        ExecuteSql(u"Begin\r\n"_s + std::exchange(statements_, {}).join(u";\r\n") + u";\r\nEnd;"_s);
    } catch (Exception& error) {
        error.SetMessage(u"Personel: %1 - %2\r\n"_s.arg(first_, last_) + error.Message());
        throw;
    }
}
