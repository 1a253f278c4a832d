#include "module/period/debt_accounts.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/paid_lines.h"
#include "module/entry/debts.h"
#include "module/period/line_recalculation.h"

namespace {

// The amount deducted in the months `first` to `last` for the debt account H, from the first instalment of its debt B
// on. Includes the differences that were merged in these months.
Raw DeductedAmountSql(YearMonth first, YearMonth last) {
    const auto sum = [&](const Raw& lines, const Raw& month, const QString& years) {
        return Raw(
            Sql(u"COALESCE((SELECT SUM(P.TUTAR) FROM %1 WHERE P.ISYERI = H.ISYERI AND P.SICILNO = H.SICILNO AND "
                "P.TIP = 3 AND P.SIRA_NO = H.SIRA_NO AND %2 >= B.YIL * 12 + B.AY AND %2 BETWEEN %3 AND %4%5), 0)",
                lines, month, first.Number(), last.Number(), Raw(years)));
    };
    return {
        Sql(u"%1 + %2",
            sum(PaidLinesSql, {u"P.YIL * 12 + P.AY"_s}, Sql(u" AND P.YIL BETWEEN %1 AND %2", first.year, last.year)),
            sum(DifferenceLinesSql, {u"F.YEDEK16"_s}, {}))};
}

Raw DebtOfAccountCondition(const QString& account = u"H"_s) {
    return {Sql(u"B.ISYERI = %1.ISYERI AND B.SICILNO = %1.SICILNO AND B.SIRA_NO = %1.SIRA_NO AND %2", Raw(account),
                LatestDebtCondition(u"B"))};
}

}  // namespace

void AdjustCollectedDebts(const CompanyMonth& from, YearMonth to) {
    const YearMonth first = std::min<YearMonth>(from, to), end = std::max<YearMonth>(from, to);
    const bool movesForward = to == end;
    const Raw between = DeductedAmountSql(first, end.Shifted(-1));
    const Raw before = movesForward ? Raw(u"0"_s) : DeductedAmountSql({1900, 1}, first.Shifted(-1));
    QStringList changes;
    for (const TXQuery& debt :
         Rows(Sql(u"SELECT H.*, B.BORCFAIZ, %1 ARADA, %2 ONCE FROM BORCTAKIPPH H, BORCTAKIP B WHERE H.ISYERI = %3 AND "
                  "%4 AND H.BORCTUT > 0",
                  between, before, from.company, DebtOfAccountCondition()))) {
        // Instalments include interest, which doesn't reduce the debt.
        const double withInterest = 1 + Amount(debt, u"BORCFAIZ") / 100;
        const double paid = Amount(debt, u"ARADA") / withInterest;
        const double collected = Amount(debt, u"ALACAKTUT");
        const double balance = ZeroIfNegative(Amount(debt, u"BORCTUT") - collected);
        const auto collectedBefore = [&] {
            // `paid` may include money that was deducted after the debt was repaid, so subtracting it could take off
            // too much. At least the money deducted before the reopened month counts as collected.
            return balance == 0 && paid > 0
                       ? std::max(collected - paid, std::min(collected, Amount(debt, u"ONCE") / withInterest))
                       : collected - paid;
        };
        const double now = RoundAmount(movesForward ? collected + std::min(paid, balance) : collectedBefore());
        if (now != collected)
            changes.append(
                Sql(u"UPDATE BORCTAKIPPH SET ALACAKTUT = %1 WHERE ISYERI = %2 AND SICILNO = %3 AND SIRA_NO = %4", now,
                    from.company, Text(debt, u"SICILNO"), Count(debt, u"SIRA_NO")));
    }
    for (const QString& change : changes) ExecuteSql(change);
}

void HandOverDebts(const EmployeeMonth& from, const EmployeeMonth& to) {
    const bool isOpen =
        HasRow(Sql(u"SELECT ISYERI FROM TBLSIRKET WHERE ISYERI = %1 AND SIMDIKIYIL = %2 AND SIMDIKIAY = %3",
                   from.company, from.year, from.month));
    QStringList changes;
    for (const TXQuery& debt :
         Rows(Sql(u"SELECT H.*, B.BORCFAIZ, %1 KESILEN FROM TBLBORCTAKIPPH H, TBLBORCTAKIP B WHERE %2 AND %3 AND "
                  "H.BORCTUT > 0",
                  DeductedAmountSql(from, from), from.ConditionOfEmployee(u"H"), DebtOfAccountCondition()))) {
        const double withInterest = 1 + Amount(debt, u"BORCFAIZ") / 100;
        const double paid = isOpen ? Amount(debt, u"KESILEN") / withInterest : 0;
        const double collected = std::min(ZeroIfNegative(Amount(debt, u"ALACAKTUT")) + paid, Amount(debt, u"BORCTUT"));
        const auto setAmount = [&](const QString& column, const EmployeeMonth& record, double amount) {
            changes.append(Sql(u"UPDATE TBLBORCTAKIPPH SET %1 = %2 WHERE %3 AND SIRA_NO = %4", Raw(column),
                               RoundAmount(amount), record.ConditionOfEmployee(), Count(debt, u"SIRA_NO")));
        };
        // Lowers the old card's debt to what has been collected, or the whole rest would be deducted from the employee
        // as a leaver.
        setAmount(u"BORCTUT"_s, from, collected);
        // The old card's ALACAKTUT stays as it is: the open month's deduction is booked there when that month is
        // closed.
        setAmount(u"ALACAKTUT"_s, to, collected);
        // Only one instalment a month is due. The old card has paid this month's, so the new card starts with the next
        // month.
        if (Amount(debt, u"KESILEN") > 0 && to.Number() <= from.Number())
            changes.append(
                Sql(u"UPDATE TBLBORCTAKIP SET YIL = %1, AY = %2 WHERE %3 AND SIRA_NO = %4 AND YIL * 12 + AY <= %5 AND "
                    "%6",
                    from.Shifted(1).year, from.Shifted(1).month, to.ConditionOfEmployee(), Count(debt, u"SIRA_NO"),
                    from.Number(), LatestDebtCondition(u"TBLBORCTAKIP")));
    }
    for (const QString& change : changes) ExecuteSql(change);
}

void RestoreDebts(const EmployeeMonth& record) {
    ExecuteSql(Sql(
        u"UPDATE TBLBORCTAKIPPH SET BORCTUT = (SELECT B.TOPBORCTUTAR FROM TBLBORCTAKIP B WHERE %1) WHERE %2 AND "
        "EXISTS (SELECT B.SIRA_NO FROM TBLBORCTAKIP B WHERE %1 AND (B.SIRA_AMACLI IS NULL OR B.SIRA_AMACLI <> 'E'))",
        DebtOfAccountCondition(u"TBLBORCTAKIPPH"_s), record.ConditionOfEmployee()));
}

WageDebt RemainingWageDebt(const EmployeeMonth& month, const TDataSet& SicilAy) {
    const double debt = Amount(SicilAy, u"BORCU");
    if (debt <= 0) return {};
    // Instalments include interest, which doesn't reduce the debt.
    const double deducted = ReadNumber(Sql(u"SELECT SUM(TUTAR) FROM PUANTAJ WHERE TIP=3 AND %1",
                                           LinesOfItems(month, Text(SicilAy, u"HESAPKODU"), u"D.CARPAN='T'"_s))) /
                            (1 + Amount(SicilAy, u"BORCFAIZ") / 100);
    const double owed = RoundAmount(ZeroIfNegative(debt - deducted));
    return {owed, std::min(Amount(SicilAy, u"BORCTAK"), owed)};
}
