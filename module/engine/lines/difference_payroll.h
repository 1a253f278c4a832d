#pragma once

#include <functional>

#include "framework/data/xquery.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"

// The difference payroll: what employees are owed for a past month, because their wages or the wage codes have changed
// since. Its lines stand beside those that were paid then.
struct DifferenceRun {
    int FarkYil = 0;  // the past month
    int FarkAy = 0;
    int SimdikiYil = 0;  // the company's current one, by whose definitions it is calculated
    int SimdikiAy = 0;
    QString BaslangicHesapKodu;  // employees of these wage codes only; empty for no bound
    QString BitisHesapKodu;
    bool TumKazancYardim = false;  // also earnings and allowances that don't follow from the wage
};

bool HasDifferenceLines(const DifferenceRun& Run);
// Who has left and has no wage on his card is owed nothing.
QStringList LeaversWithoutWage(const DifferenceRun& Run);
// Of the employee's last month: that of a wage on a leaver's card that doesn't tell it.
QString LastWageKind(const QString& company, const QString& employee);
// Whether the month's totals have been added to the employees' tax bases and ledger cards.
bool IsDifferenceMerged(const CompanyMonth& month);
// Who left in an earlier year may still have that year's tax on his card, and his difference would be taxed on top of
// it. A card that holds no more than merged differences has begun the new year already.
void BeginNewTaxYear(const CompanyMonth& current, const Raw& ofCards);
// Makes the lines anew from those of the month: a value and amount for each. Whoever calls it holds the transaction.
void RebuildDifferenceLines(const DifferenceRun& Run, const std::function<void(int textNo)>& Progress);
// On items of HESAPDET: what has been deducted is not taken again at today's rate, unless it follows the wage.
QString OwedForPastMonthCondition();
// What earlier differences, which are settled, have paid on a line of FPUANTAJ: net where it is agreed so.
inline const Raw PaidBySettledDifferencesSql{
    u"COALESCE((SELECT SUM(CASE WHEN S.NETI > 0 THEN S.NETI ELSE S.TUTAR END) FROM FPUANTAJ S WHERE S.ISYERI = "
    "FPUANTAJ.ISYERI AND S.SICILNO = FPUANTAJ.SICILNO AND S.YIL = FPUANTAJ.YIL AND S.AY = FPUANTAJ.AY AND S.AYICI > 0 "
    "AND S.TIP = FPUANTAJ.TIP AND S.SIRA_NO = FPUANTAJ.SIRA_NO), 0)"_s};

// The gross that pays a net on top of what the employee got in the past month. SicilAy is that month of his. The net is
// that of one ordinary item, or what his wage lines hold.
double GrossOfDifference(const TDataSet& SicilAy, const PayrollParameters& P, double Net, bool IsOwedWage = false);

// A wage that is agreed in a currency has risen by as much as it has there. A new exchange rate is no raise.
void RaiseWageByCurrency(const TDataSet& PastRow, const TDataSet& CurrentRow);
// Whether the differences of an employee's wage lines are net amounts, by his past and his current month. His gross
// moves with his tax bracket, also without a raise, so only the nets can be compared.
bool HasNetDifference(const TDataSet& PastRow, const TDataSet& CurrentRow);

// Makes gross what is owed as net: first the wage lines of employees whose wage is agreed so, then, on top of them,
// the items that are defined so.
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
