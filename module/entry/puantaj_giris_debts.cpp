// Calculates what an employee pays back of his debts this month.

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/paid_lines.h"
#include "module/entry/debts.h"
#include "module/entry/puantaj_giris.h"

namespace {

// A debt with its account. A deduction has only one open debt; earlier ones are repaid.
struct Debt {
    int item = 0;   // number of its deduction
    char kind = 0;  // T: the instalment is an amount, O: a percentage
    double instalment = 0;
    double interest = 0;
    double balance = 0;
    double collected = 0;
    double collectedThisMonth = 0;  // by the month's closed periods
    double total = 0;
    int priority = 0;
    bool isPlaceholder = false;

    double WithInterest(double amount) const { return amount * (1 + interest / 100); }
    // A fixed instalment is due once a month; a percentage is deducted from the pay of each part of the month.
    double DueAmount(double pay) const {
        return WithInterest(
            std::min(kind == 'T' ? ZeroIfNegative(instalment - collectedThisMonth) : instalment / 100 * pay, balance));
    }
};

Raw HasBegunCondition(const YearMonth& month) {
    return {Sql(u"(YIL < %1 OR (YIL = %1 AND AY <= %2))", month.year, month.month)};
}

// Returns the debts in the order in which they are paid.
std::vector<Debt> ReadDebts(const EmployeeMonth& month, std::optional<int> onlyItem) {
    std::vector<Debt> debts;
    for (const TXQuery& row : Rows(Sql(
             u"SELECT B.SIRA_NO, ODEMEORTUT, BORCTAK, BORCFAIZ, ONCELIK, TOPBORCTUTAR, SIRA_AMACLI, H.BORCTUT, "
             "H.ALACAKTUT, (SELECT SUM(P.TUTAR) FROM %4 WHERE %3 AND P.AYICI > 0 AND P.TIP = 3 AND P.SIRA_NO = "
             "B.SIRA_NO) AYICINDE, (SELECT SUM(P.TUTAR) FROM %6 WHERE %7 AND F.YEDEK16 = %8 AND P.TIP = 3 AND "
             "P.SIRA_NO = B.SIRA_NO) FARKTA FROM BORCTAKIP B INNER JOIN BORCTAKIPPH H ON (H.ISYERI = B.ISYERI AND "
             "H.SICILNO = B.SICILNO AND H.SIRA_NO = B.SIRA_NO) WHERE %1 AND %2 AND %5 ORDER BY B.ONCELIK, B.SIRA_NO",
             month.ConditionOfEmployee(u"B"), HasBegunCondition(month), month.ConditionOfAllParts(u"P"), PaidLinesSql,
             LatestDebtCondition(u"B"), DifferenceLinesSql, month.ConditionOfEmployee(u"P"), month.Number()))) {
        // What closed periods of this month and difference payrolls have deducted is booked in the account only when
        // the month is closed, so it is added here.
        const double withInterest = 1 + Amount(row, u"BORCFAIZ") / 100;
        const double collectedThisMonth = Amount(row, u"AYICINDE") / withInterest;
        const double collected =
            ZeroIfNegative(Amount(row, u"ALACAKTUT")) + collectedThisMonth + Amount(row, u"FARKTA") / withInterest;
        const Debt debt{.item = Count(row, u"SIRA_NO"),
                        .kind = Letter(row, u"ODEMEORTUT"),
                        .instalment = Amount(row, u"BORCTAK"),
                        .interest = Amount(row, u"BORCFAIZ"),
                        .balance = RoundAmount(Amount(row, u"BORCTUT") - collected),
                        .collected = collected,
                        .collectedThisMonth = collectedThisMonth,
                        .total = Amount(row, u"TOPBORCTUTAR"),
                        .priority = Count(row, u"ONCELIK"),
                        .isPlaceholder = IsYes(row, u"SIRA_AMACLI")};
        if (onlyItem.value_or(debt.item) == debt.item && (debt.balance > 0 || debt.isPlaceholder))
            debts.push_back(debt);
    }
    return debts;
}

double ReadDeductedAmount(const EmployeeMonth& month, int item) {
    return ReadNumber(
        TXQuery::SQLWithNoLock(Sql(u"SELECT TUTAR FROM PUANTAJ WHERE %1", LineCondition(month, {Deduction, item}))));
}

void SetDeduction(const EmployeeMonth& month, int item, double amount) {
    ExecuteSql(LineUpdate(month, {Deduction, item}, Sql(u"TUTAR = %1", RoundAmount(amount))));
}

void BorcKesintileriniSifirla(const EmployeeMonth& month, const std::vector<Debt>& debts) {
    for (const Debt& debt : debts)
        if (debt.balance > 0) SetDeduction(month, debt.item, 0);
}

// Deducts all that a leaving employee still owes, but no more than his last pay. If more were deducted, that would
// count as collected, too, and could not be claimed when he returns.
void DeductLeaversDebts(const EmployeeMonth& month, const std::vector<Debt>& debts, double available) {
    for (const Debt& debt : debts) {
        const double amount = std::clamp(debt.WithInterest(debt.balance), 0.0, ZeroIfNegative(available));
        if (amount > 0) SetDeduction(month, debt.item, amount);
        available -= amount;
    }
}

// Deducts these debts even if the pay doesn't cover them. Returns their sum.
double DeductDebtsWithoutPriority(const EmployeeMonth& month, const std::vector<Debt>& debts, double entitlement) {
    double sum = 0;
    for (const Debt& debt : debts) {
        if (debt.balance <= 0 || debt.priority != 0) continue;
        const double amount = debt.DueAmount(RoundAmount(entitlement));
        SetDeduction(month, debt.item, amount);
        sum += amount;
    }
    return sum;
}

// Deducts the debts one after the other until the pay is used up.
void DeductPriorityDebts(const EmployeeMonth& month, const std::vector<Debt>& debts, double available,
                         double deductedWithoutPriority) {
    for (const Debt& debt : debts) {
        if (debt.priority <= 0 || available <= 0) continue;
        const bool isOwed = (debt.kind == 'T' || debt.kind == 'O') && debt.total > debt.collected;
        double due = isOwed ? debt.DueAmount(available) : 0;
        available -= std::exchange(deductedWithoutPriority, 0);
        due = std::min(due, available);
        if (due > 0) SetDeduction(month, debt.item, due);
        // For a placeholder, the amount on its payroll line counts, which may have been typed.
        available -= debt.isPlaceholder ? ReadDeductedAmount(month, debt.item) : due;
    }
}

}  // namespace

void TPuantajGiris::KesintiHesapla(const TBordroGlobalQueries& GlobalQueries, puantaj_record PJ,
                                   const TBrut2NetEvent& Brut2NetEvent, bool SiraNoKullan) const {
    const EmployeeMonth month =
        CompanyMonth{CompanyMonth::Current(GlobalQueries.xqPerGenel()), Isyeri}.Employee(SicilNo);
    std::vector<Debt> debts = ReadDebts(month, SiraNoKullan ? std::optional<int>(SiraNo) : std::nullopt);
    if (OnlyDeductedDebts)
        std::erase_if(debts, [&](const Debt& debt) { return ReadDeductedAmount(month, debt.item) <= 0; });
    if (!debts.empty() && CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Change,
                                            true, month.year, month.month)) {
        // Clears the deductions of an earlier run first, so that they don't lower the pay from which the debts are
        // deducted now.
        BorcKesintileriniSifirla(month, debts);
        PJ = {};
        CalculateBrut2Net(PJ, GlobalQueries.Parameters(), {.SicilNo = SicilNo});

        const auto employee = TBordroSicilAy::YeniSicilAyQuery(GlobalQueries, SicilNo, Isyeri);
        const TDataSet& legal = GlobalQueries.Glob();
        const bool addsAllowance =
            IsYes(legal, u"C_YEDEK3") && (!IsYes(*employee, u"NETTENGIT") || IsYes(legal, u"C_YEDEK2"));
        const double allowance = addsAllowance ? PJ.vi_mat : 0;
        const bool hasPlaceholder = HasRow(Sql(u"SELECT SICILNO FROM BORCTAKIP WHERE SIRA_AMACLI = 'E' AND %1 AND %2",
                                               month.ConditionOfEmployee(), HasBegunCondition(month)));

        if (Employments::Of(month).EndIn(month)) {
            DeductLeaversDebts(month, debts, PJ.net_ucret);
        } else {
            const double deductedWithoutPriority = DeductDebtsWithoutPriority(month, debts, PJ.istihkak + allowance);
            DeductPriorityDebts(month, debts, (hasPlaceholder ? PJ.istihkak : PJ.net_ucret) + allowance,
                                deductedWithoutPriority);
        }
    }
    if (Brut2NetEvent) Brut2NetEvent();
}
