#pragma once

#include <vector>

#include "module/engine/calculation/calculate_brut2net.h"

// Steps of the gross-to-net calculation that work on the month's record alone.

// The worker's and employer's premium rates of the month by status, document kind and year.
void SetPremiumRates(puantaj_record& Pj, const Brut2NetMasR& Mas, const PayrollParameters& P, int Yil, int Ay,
                     bool IssizlikTesvik, bool K5510M80);
// Premiums by insurance branch and their totals.
void CalculatePremiumsByBranch(puantaj_record& Pj, const Brut2NetMasR& Mas, const PayrollParameters& P, int Yil, int Ay,
                               bool IssizlikTesvik, bool K5510M80);

// The premium ceiling changed within the month.
bool IsSplitCeilingMonth(const PayrollParameters& P);
void SplitCeilingMonthBases(puantaj_record& Pj, const Brut2NetInputs& Inputs, const PayrollParameters& P, bool Raporlu,
                            int Yil, int Ay);

// Both add a line's part and return what of it is exempt.
double AddLineToWorkerBase(puantaj_record& Pj, const Brut2NetMasR& Mas, const Brut2NetTraR& line, const TDataSet& Glob,
                           double& IzinSSKMatrahi, double& ArgeSSKMatrahi);
double AddLineIncomeTaxExemption(puantaj_record& Pj, const Brut2NetMasR& Mas, const Brut2NetTraR& line);

// The lines that hold the gross of carried net amounts, as one.
Brut2NetTraR BuildCarriedGrossLine(const Brut2NetInputs& Inputs);

struct RndBases {
    double IzinSSKMatrahi;
    double ArgeSSKMatrahi;
    double SSKTavan;
    double KesintiGVMuaf;
    double IzinGVMatrahi;
    double BrutArgeGVMatrahi;
    double BrutGVMatrahi;
};
void ApplyRndStep(puantaj_record& Pj, const Brut2NetMasR& Mas, const RndBases& Bases);

// Premiums for private insurance are exempt from income tax up to a share of the wage and a yearly limit.
void ApplyPrivateInsuranceExemption(puantaj_record& Pj, const Brut2NetInputs& Inputs, const PayrollParameters& P,
                                    const QString& SicilNo, std::vector<InsuranceExemption>* SigortaMuafList);

// The living allowance replaced the refund from this month on.
bool IsAllowancePeriod(int Yil, int Ay, const TDataSet& Glob);
