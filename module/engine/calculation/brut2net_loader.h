#pragma once

#include "module/common/months.h"
#include "module/engine/calculation/brut2net_inputs.h"

class TDataSet;

// Of a month that is paid in parts. Of the company's current month those count that its row names: one that is just
// being closed stands beside them already.
int CountClosedParts(const CompanyMonth& month, const TDataSet& Sirket);

// Which employee-month the inputs are read for.
struct Brut2NetPeriod {
    QString SicilNo;
    // Replace the company's current month when both are above 0.
    int Yil = 0;
    int Ay = 0;
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;
};

// The private-insurance exemptions, summed by their ratio; the lines leave them out.
QString BuildFarkExemptionSumSQL(const TDataSet& Sirket, const Brut2NetPeriod& Period);

// False when the employee-month has no lines. `NetToGross` is the search's own way of counting working days.
bool LoadBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const Brut2NetPeriod& Period,
                        bool NetToGross = false);
// A past month as it was, without the summed exemptions: what a difference payroll's formulas look at.
bool LoadFarkBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const QString& SicilNo, int Yil, int Ay);
// What stood in the employee's current month before its first part was closed. False when he had no closed part.
bool RestoreStartOfMonth(Brut2NetMasR& Mas, const TDataSet& Sirket, const QString& SicilNo);
// A table of what has been declared for his month: its payroll and the differences that are settled.
Raw DeclaredTotalsSql(const EmployeeMonth& month);
// What the two months before carried into this one under the premium ceiling.
void LoadSarkanAmounts(Brut2NetMasR& Mas, const TDataSet& Sirket, const Brut2NetPeriod& Period);
