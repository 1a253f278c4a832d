#pragma once

#include "module/common/batch_run.h"
#include "module/common/months.h"

class TXQuery;

// Calculates a month again and stores its totals in PUAN, or those of a difference payroll in FPUAN. An empty `Isyeri`
// stands for all companies. A normal run skips companies whose current month is another one. Stores everything or
// nothing: returns false after telling the user which companies or employees failed, and aborts when he lacks a right.
bool PuanAnaliziOlustur(const QString& Isyeri, bool Fark, YearMonth month, const BatchRun::Progress& status,
                        bool SarkanYaz);

// An excess over the premium ceiling that a difference payroll carries to later months. Negative when it uses what
// earlier months carried.
struct CarriedAmount {
    YearMonth reference;  // the month whose ceiling was exceeded
    double amount = 0;
    double net = 0;
    double research = 0;
};
QString FarkSarkanSatirlariSil(const EmployeeMonth& month);
// Returns the SQL that stores `carried`. When employees are followed through several companies, the one that the
// employee went to gets the row, too.
QString FarkSarkanSatiriEkle(const EmployeeMonth& month, const CarriedAmount& carried, YearMonth written);
// Stores what all differences of a month together carry to later months. `ofTotals` selects the rows of FPUAN to sum
// up.
void StoreExcessOfDifferences(const EmployeeMonth& month, YearMonth written, const Raw& ofTotals);

struct KykmAnalysis {
    bool Kumule = false;    // every month of the year, with the amounts of its difference payrolls
    bool TumAyIci = false;  // sums over all parts of the month
    bool Fark = false;
};
// Spreads payroll lines over the 80 columns of an analysis table, one row for each employee month. `Kykm` has the
// items, with TIP, SIRA_NO and D_T: D for the value, T the amount, N the net. An empty `Isyeri` stands for all
// companies.
void KykmAnaliziOlustur(TXQuery& Kykm, const KykmAnalysis& kind, YearMonth month, const QString& Isyeri,
                        const BatchRun::Progress& status = {});
