/*
 * Loads the refund data of a whole company into memory with a few queries, so that a report can
 * look up its employees without a query for each.
 */
#include "module/tax/refund/refund_ledger.h"

#include "framework/data/sql.h"

// The order of the queries matters. The values of the card come first, and those of the month
// replace the whole account where they exist. The sums from PUAN must follow, or that replacement
// would set them back to 0.
RefundLedger::RefundLedger(const CompanyMonth& current) {
    const auto readValues = [this](const QString& select, bool hasMonth) {
        for (const TXQuery& row : Rows(select))
            accounts_[row.Field(0)->AsString()] = {
                .receipts = {row.Field(1)->AsFloat(), row.Field(2)->AsFloat(), row.Field(3)->AsFloat()},
                .KalanInd = row.Field(4)->AsFloat(),
                .hasMonth = hasMonth};
    };
    readValues(Sql(u"SELECT SICILNO, SICFATTUT, SICOZELINDMAT, SICOZELINDGV, SICKALANIND FROM SICIL WHERE ISYERI = %1",
                   current.company),
               false);
    readValues(
        Sql(u"SELECT SICILNO, FATTUT, OZELINDMAT, OZELINDGV, KALANIND FROM SICILAY WHERE %1", current.Condition()),
        true);
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, SUM(TVI_MAT) IADE, SUM(TVIDVTUT) DAMGA FROM PUAN WHERE %1 AND "
                                       "AYICI <> 0 GROUP BY SICILNO",
                                       current.ConditionOfAllParts()))) {
        RefundAccount& account = accounts_[Text(row, u"SICILNO")];
        account.refundOfParts = Amount(row, u"IADE");
        account.stampTaxOfParts = Amount(row, u"DAMGA");
    }
    // The limits on AY also keep the index within the array of 13, whose element 0 stays unused.
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, AY, SUM(TVI_MAT) IADE FROM PUAN WHERE ISYERI = %1 AND "
                                       "YIL = %2 AND AY >= 1 AND AY <= 12 GROUP BY SICILNO, AY",
                                       current.company, current.year)))
        accounts_[Text(row, u"SICILNO")].refundsByMonth[size_t(Count(row, u"AY"))] = Amount(row, u"IADE");
}

RefundAccount RefundLedger::Of(const QString& employee) const {
    // Searches with find, as operator[] would add an account for an unknown employee.
    const auto found = accounts_.find(employee);
    return found == accounts_.end() ? RefundAccount() : found->second;
}
