/*
 * Pays a share of the month's net as an advance and stores it in three places: the deduction line
 * in PUANTAJ, the advance in AVANSPUANTAJ and the totals of the payroll behind it in AVANSPUAN.
 * PayAdvances first clears what an earlier run left for the same deduction, then calculates each
 * employee's month and writes all three. Amounts that did not come from such a run are kept, and
 * their employees are left out.
 */
#include "module/utilities/advances.h"

#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/utilities/payroll_lines.h"

namespace {

using Totals = std::vector<std::pair<QStringView, double>>;

// Both macros expand alike here, so each entry of the include becomes a column name with its
// amount. The names are string literals, which is why the views in the result stay valid after the
// return.
Totals TotalsOf(const puantaj_record& Pj) {
    const bool holdsTax = IsVersionAtLeast502();
    return {
#define SUM(field, column, amount) {u"" column, amount},
#define SET SUM
#include "module/engine/results/puan_r_fields.inc"
#undef SUM
#undef SET
        {u"TTAS_ISCI", holdsTax ? Pj.olmali_gv_kum : Pj.tas_isci},
        {u"TTAS_ISVR", holdsTax ? Pj.gv_fark_tut : Pj.tas_isvr},
        {u"TK4447_GM26_HESAPLANAN_GUN", Pj.TK4447GM_26_HESAPLANAN_GUN},
    };
}

// Whether each advance stores this total in full. Of the other totals it stores only what the month's other advances
// don't have yet.
bool IsStoredInFull(QStringView column) {
    // Split only on the first call. The comparison is case-sensitive, so names must be spelled as
    // in the totals.
    static const QStringList whole =
        u"TSSK_ISCI_ORAN TSSK_ISVR_ORAN TOZEL_INDIRIM TSAK_INDIRIM TGOC_INDIRIM TTOP_GV_INDIRIM TTOP_GV_MUAF TTAS_ISCI "
        "TTAS_ISVR TKONUT_FONU_TUT TYUV_BORCU TYUV_MIKTARI TAYNAKBRUT TBRUT TISTIHKAK TNET_UCRET YEDEK16 YEDEK17 "
        "TSSK_BIRAYONCEDEN_SARF TSSK_IKIAYONCEDEN_SARF TK5510M80_SARKAN TSSK_BIRAYONCEDEN_NET_SARF "
        "TSSK_IKIAYONCEDEN_NET_SARF TK5510M80_NET_SARKAN TNETEEKLENECEKSARKANTUTAR TSSK_ARGE_BIRAYONCEDEN_SARF "
        "TSSK_ARGE_IKIAYONCEDEN_SARF TK5510M80_ARGE_SARKAN"_s.split(u' ');
    return whole.contains(column);
}

void RecordTotals(const EmployeeMonth& month, int number, const puantaj_record& Pj, bool hasOtherAdvances) {
    Totals totals = TotalsOf(Pj);
    // The remaining totals add up over the advances of a month. If an earlier advance stored 1000
    // and this payroll yields 1500, 500 is stored here.
    if (hasOtherAdvances)
        for (const TXQuery& other : Rows(Sql(u"SELECT * FROM AVANSPUAN WHERE %1", month.ConditionOfAllParts())))
            for (auto& [column, amount] : totals)
                if (!IsStoredInFull(column)) amount -= Amount(other, column);
    QString columns, values;
    // Names and values grow in the same loop so that they stay paired. Each starts with a comma
    // because it follows a fixed column in the INSERT.
    for (const auto& [column, amount] : totals) {
        columns.append(u", ").append(column);
        values.append(u", ").append(SqlValue(amount).Text());
    }
    ExecuteSql(Sql(u"INSERT INTO AVANSPUAN (ISYERI, SICILNO, YIL, AY, KESINTINO%1) VALUES (%2, %3, %4, %5, %6%7)",
                   Raw(columns), month.company, month.employee, month.year, month.month, number, Raw(values)));
}

}  // namespace

void PayAdvances(const CompanyRun& company, const Advance& advance) {
    const ItemKey item{Deduction, advance.deduction};
    const Raw ofMonth = company.month.ConditionOfAllParts();
    // Only an amount that an earlier run wrote as an advance is replaced. Any other amount on the line may have been
    // paid out already, so it stays.
    const Raw isFree{
        Sql(u"SICILNO NOT IN (SELECT P.SICILNO FROM PUANTAJ P WHERE %1 AND %2 AND P.TUTAR <> 0 AND NOT EXISTS (SELECT "
            "A.SICILNO FROM AVANSPUANTAJ A WHERE %3 AND A.SICILNO = P.SICILNO AND A.KESINTINO = %4 AND "
            "ABS(A.TUTAR - P.TUTAR) < 0.005))",
            company.month.Condition(u"P"), item.Condition(u"P"), company.month.ConditionOfAllParts(u"A"), item.number)};
    // This must run before the deletion. isFree recognizes an advance by its match in
    // AVANSPUANTAJ, so with that row gone the line would look like a foreign amount and stay. Once
    // the line is 0, the employee counts as free in both deletions.
    ExecuteSql(
        Sql(u"UPDATE PUANTAJ SET TUTAR = 0 WHERE %1 AND %2 AND %3", company.Condition(), item.Condition(), isFree));
    for (const QString& table : {u"AVANSPUANTAJ"_s, u"AVANSPUAN"_s})
        ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2 AND KESINTINO = %3 AND SICILNO IN (%4) AND %5", Raw(table), ofMonth,
                       item.number, company.numbersSql, isFree));
    // Asked after the deletion, so that the replaced advances don't count, and once for the
    // company, which spares a query per employee when this is the month's first advance.
    const bool hasOtherAdvances = HasRow(Sql(u"SELECT KESINTINO FROM AVANSPUAN WHERE %1", ofMonth));

    const ItemLines lines(company.month, item);
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        const LineAmounts* const line = lines.Of(month.employee);
        // Without this line the advance would be paid but never deducted.
        if (!line || !DefinitionOf(SicilAy, item)) return company.LeaveOut(month.employee, NotInPayrollText(item));
        // Replaced advances are 0 by now, so what is left here is an amount that isFree protected.
        if (line->tutar != 0)
            return company.LeaveOut(
                month.employee,
                u"bu ayın puantajında %1 için zaten başka bir tutar var. 24 numaralı programda kontrol ediniz."_s.arg(
                    ShortCaption(item)));
        // Calculated while the advance's own line is still 0, so neither the net nor the recorded
        // totals contain this advance.
        const puantaj_record Pj = CalculateEmployeeMonth(SicilAy, company.queries);
        // With a net of 20000, a vi_mat of 1500 and a rate of 40, the advance is 7400, or 8000 if
        // the living allowance counts.
        const double amount =
            RoundAmount((Pj.net_ucret - (advance.countsLivingAllowance ? 0 : Pj.vi_mat)) * advance.rate / 100);
        // An amount equal to the minimum is still paid. A smaller one leaves the line at 0 and
        // writes no rows.
        if (amount < advance.minimumAmount) return;
        ExecuteSql(LineUpdate(month, item, Sql(u"TUTAR = %1", amount)));
        ExecuteSql(
            Sql(u"INSERT INTO AVANSPUANTAJ (ISYERI, SICILNO, YIL, AY, KESINTINO, TIP, SIRA_NO, DEGER, TUTAR, NETI) "
                "VALUES (%1, %2, %3, %4, %5, 3, %5, 0, %6, 0)",
                month.company, month.employee, month.year, month.month, item.number, amount));
        RecordTotals(month, item.number, Pj, hasOtherAdvances);
    });
}
