#pragma once

#include <functional>

#include "framework/data/xquery.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"

// The difference payroll: what employees are owed for a past month, because their wages or the wage codes have changed
// since. Its lines are in FPUANTAJ, those that were paid then in PUANTAJ.
struct DifferenceRun {
    int FarkYil = 0;  // the past month
    int FarkAy = 0;
    int SimdikiYil = 0;  // the company's current month, whose wages and definitions are used
    int SimdikiAy = 0;
    QString BaslangicHesapKodu;  // only employees with wage codes in this range; empty for no bound
    QString BitisHesapKodu;
    bool TumKazancYardim = false;  // includes earnings and allowances that don't depend on the wage
};

bool HasDifferenceLines(const DifferenceRun& Run);
// Returns the employees of the run who have left and have no wage on their card. The difference payroll owes them
// nothing.
QStringList LeaversWithoutWage(const DifferenceRun& Run);
// Returns the wage kind (monthly, daily or hourly) of the employee's last month. It is needed for an employee who has
// left when his card has a wage but no wage kind.
QString LastWageKind(const QString& company, const QString& employee);
// Whether the totals of that month's difference payroll have been added to the employees' tax bases and ledger cards.
bool IsDifferenceMerged(const CompanyMonth& month);
// Clears the tax sums on the cards of employees who left in an earlier year, or a difference payroll would be taxed on
// top of that year's income. A card that holds no more than merged difference payrolls belongs to the new year already
// and stays.
void BeginNewTaxYear(const CompanyMonth& current, const Raw& ofCards);
// Replaces the lines of the difference payroll by new ones, made from the lines that the month has paid, and calculates
// the amounts owed. The caller must have begun a transaction.
void RebuildDifferenceLines(const DifferenceRun& Run, const std::function<void(int textNo)>& Progress);
// Condition for the items of HESAPDET that a difference payroll may pay. It leaves out deductions that don't depend on
// the wage, which must not be deducted again at today's rate.
QString OwedForPastMonthCondition();
// The amount that settled difference payrolls have paid for the item of a line in FPUANTAJ: the net where one was
// agreed, otherwise the gross.
inline const Raw PaidBySettledDifferencesSql{
    u"COALESCE((SELECT SUM(CASE WHEN S.NETI > 0 THEN S.NETI ELSE S.TUTAR END) FROM FPUANTAJ S WHERE S.ISYERI = "
    "FPUANTAJ.ISYERI AND S.SICILNO = FPUANTAJ.SICILNO AND S.YIL = FPUANTAJ.YIL AND S.AY = FPUANTAJ.AY AND S.AYICI > 0 "
    "AND S.TIP = FPUANTAJ.TIP AND S.SIRA_NO = FPUANTAJ.SIRA_NO), 0)"_s};

// Returns the gross that pays `Net` on top of what the employee got in the past month, whose row is `SicilAy`. `Net` is
// owed on one ordinary item or, with `IsOwedWage`, on his wage lines.
double GrossOfDifference(const TDataSet& SicilAy, const PayrollParameters& P, double Net, bool IsOwedWage = false);

// Where the wage is agreed in a foreign currency, sets the current wage to the past one, raised as much as the amount
// in that currency. A new exchange rate is no raise.
void RaiseWageByCurrency(const TDataSet& PastRow, const TDataSet& CurrentRow);
// Converts the current wage to the wage kind of the past month, then calls RaiseWageByCurrency.
void ConvertWageToPastTerms(const TDataSet& PastRow, const TDataSet& CurrentRow, double DailyHours);
// Whether an employee's wage lines are owed a net amount, judged by the rows of his past and his current month. His
// gross changes with the tax bracket even without a raise, so only the nets can be compared.
bool HasNetDifference(const TDataSet& PastRow, const TDataSet& CurrentRow);

// Finds the gross of what a difference payroll owes as net: first for the wage lines of employees with an agreed net
// wage, then, on top of them, for items that are defined as net.
class TFarkBrutlestirme {
public:
    explicit TFarkBrutlestirme(DifferenceRun run) : run_(std::move(run)) {}
    void Brutlestir();

private:
    void OpenParameterQueries();
    PayrollParameters Parameters();
    void OpenEmployeeQuery();
    void ForEachEmployee(const std::function<void()>& grossUp);
    void GrossUpDifferenceEmployee();
    void ScaleDifferenceLines(double net, double gross) const;
    void GrossUpNetItems();
    void GrossUpNetItemsOfEmployee(const QString& netLines);
    QString OfEmployee() const;

    DifferenceRun run_;
    TXQuery FXQSicilAy{nullptr};
    TXQuery FXQSirket{nullptr};
    TXQuery FXQKodPrm{nullptr};
    TXQuery FXQGlob{nullptr};
    TXQuery FXQGelir{nullptr};
    TXQuery FXQAyOrtasi{nullptr};
    TXQuery FXQOzGelir{nullptr};
    TXQuery FXQVergiIade{nullptr};
};
