#pragma once

#include <functional>

#include "framework/data/xquery.h"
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
// Makes the lines anew from those of the month: a value and amount for each. Whoever calls it holds the transaction.
void RebuildDifferenceLines(const DifferenceRun& Run, const std::function<void(int textNo)>& Progress);

// The gross that pays a net on top of what the employee got in the past month. SicilAy is that month of his.
double GrossOfDifference(const TDataSet& SicilAy, const PayrollParameters& P, double Net);

// Employees whose wage is agreed as net: the raise of their net becomes gross in the past month, and the lines that
// follow from their wage grow with it.
class TFarkBrutlestirme {
public:
    explicit TFarkBrutlestirme(DifferenceRun run) : run_(std::move(run)) {}
    void Brutlestir();

private:
    void OpenParameterQueries();
    void OpenEmployeeQuery();
    void GrossUpDifferenceEmployee();
    void ScaleDifferenceLines(double net, double gross, double sumOfLines) const;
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
