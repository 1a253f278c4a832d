/*
 * Reads an employee's expense receipts from the employee month or, failing that, from the card,
 * and builds the condition for those who may hand in receipts.
 */
#include "module/records/special_expenses.h"

#include "framework/data/xquery.h"
#include "module/common/employments.h"

SpecialExpenses SpecialExpenses::Of(const TDataSet& Sicil, const CompanyMonth& month) {
    const QString employee = Text(Sicil, u"SICILNO");
    TXQuery row(nullptr);
    const bool ofMonth = row.RecSQL(Sql(u"select FATTUT, OZELINDMAT, OZELINDGV, KALANIND from sicilay where %1",
                                        month.Employee(employee).Condition()));
    // The card has the same columns with a prefix: FATTUT of the month is SICFATTUT there.
    const auto amount = [&](const QString& column) {
        return ofMonth ? Amount(row, column) : Amount(Sicil, u"SIC"_s + column);
    };
    return {.employee = employee,
            .receipts = {amount(u"FATTUT"_s), amount(u"OZELINDMAT"_s), amount(u"OZELINDGV"_s)},
            .balance = amount(u"KALANIND"_s),
            .areOfMonth = ofMonth};
}

Raw MayHandInReceipts(const CompanyMonth& month) {
    // For a month in 2025 the limit is 1 January 2024.
    return {Sql(u"ISYERI = %1 AND %2", month.company, HasNotLeftBefore(EncodeDate(month.year - 1, 1, 1)))};
}
