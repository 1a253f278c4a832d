#pragma once

#include "module/common/months.h"
#include "module/engine/calculation/brut2net_inputs.h"

class TDataSet;

// Returns how many parts of the month are closed. For the company's current month `Sirket` tells it, because a part
// that is just being closed has its rows already but doesn't count yet.
int CountClosedParts(const CompanyMonth& month, const TDataSet& Sirket);

// The employee-month whose inputs are read.
struct Brut2NetPeriod {
    QString SicilNo;
    // `Yil` and `Ay` replace the company's current month when both are above 0.
    int Yil = 0;
    int Ay = 0;
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;
};

// Returns the SELECT that sums the private-insurance exemptions by their ratio. LoadBrut2NetInputs loads these sums
// instead of the single lines.
QString BuildFarkExemptionSumSQL(const TDataSet& Sirket, const Brut2NetPeriod& Period);

// Returns false when the employee-month has no lines to calculate. With `NetToGross`, a wage that isn't monthly always
// counts 30 working days.
bool LoadBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const Brut2NetPeriod& Period,
                        bool NetToGross = false);
// Loads a past month as it was paid, without the summed exemptions, for the formulas of a difference payroll.
bool LoadFarkBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const QString& SicilNo, int Yil, int Ay);
// Sets the carried sums in `Mas` back to what they were before the first part of the current month was closed. Returns
// false when the employee has no closed part.
bool RestoreStartOfMonth(Brut2NetMasR& Mas, const TDataSet& Sirket, const QString& SicilNo);
// Returns the table `puan` for a FROM clause: the totals that were declared for the employee's month, by its own
// payroll and by settled difference payrolls.
Raw DeclaredTotalsSql(const EmployeeMonth& month);
// Reads the earnings above the premium ceiling that the two months before have carried over to this month.
void LoadSarkanAmounts(Brut2NetMasR& Mas, const TDataSet& Sirket, const Brut2NetPeriod& Period);
