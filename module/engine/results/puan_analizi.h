#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

class TXQuery;

// Calculates a month again and stores its totals, in PUAN or for a difference payroll in FPUAN. No company stands for
// all. A normal run leaves out the companies that work in another month. All or nothing: false when the user has been
// told which companies or employees stand in the way; aborts when he lacks a right.
bool PuanAnaliziOlustur(const QString& Isyeri, bool Fark, YearMonth month, const BatchRun::Progress& status,
                        bool SarkanYaz);

// What a difference payroll of the month carries over the premium ceiling, or uses of what was carried.
struct CarriedAmount {
    YearMonth reference;  // the month whose excess it is
    double amount = 0;
    double net = 0;
    double research = 0;
};
QString FarkSarkanSatirlariSil(const EmployeeMonth& month);
// Where employees are followed through their companies, the one that he went to gets the row as well.
QString FarkSarkanSatiriEkle(const EmployeeMonth& month, const CarriedAmount& carried, YearMonth written);
// One row holds what all differences of a month carry from there: the sum of those totals of FPUAN.
void StoreExcessOfDifferences(const EmployeeMonth& month, YearMonth written, const Raw& ofTotals);

struct KykmAnalysis {
    bool Kumule = false;    // every month of the year, with the amounts of its difference payrolls
    bool TumAyIci = false;  // all periods of the month in sum
    bool Fark = false;
};
// Spreads payroll lines over the 80 columns of an analysis table, one row for each employee-month. The items are rows
// with TIP, SIRA_NO and D_T: D for the value, T the amount, N the net. No company stands for all.
void KykmAnaliziOlustur(TXQuery& Kykm, const KykmAnalysis& kind, YearMonth month, const QString& Isyeri,
                        const BatchRun::Progress& status = {});
