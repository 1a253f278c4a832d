#pragma once

#include <vector>

#include "module/engine/calculation/calculate_brut2net.h"

// Steps of the gross-to-net calculation that don't need the state of a Brut2NetRun.

// Sets the worker's and the employer's premium rates for the month, by insurance status, document kind and year.
void SetPremiumRates(puantaj_record& Pj, const Brut2NetMasR& Mas, const PayrollParameters& P, int Yil, int Ay,
                     bool IssizlikTesvik, bool K5510M80);
// Calculates the premiums of each insurance branch, and their totals.
void CalculatePremiumsByBranch(puantaj_record& Pj, const Brut2NetMasR& Mas, const PayrollParameters& P, int Yil, int Ay,
                               bool IssizlikTesvik, bool K5510M80);

// Whether the premium ceiling changed within the month.
bool IsSplitCeilingMonth(const PayrollParameters& P);
void SplitCeilingMonthBases(puantaj_record& Pj, const Brut2NetInputs& Inputs, const PayrollParameters& P, bool Raporlu,
                            int Yil, int Ay);

// The first adds a line to the worker's premium base, the second adds its income-tax exemption to the month's. Both
// return the amount of the line that is exempt.
double AddLineToWorkerBase(puantaj_record& Pj, const Brut2NetMasR& Mas, const Brut2NetTraR& line, const TDataSet& Glob,
                           double& IzinSSKMatrahi, double& ArgeSSKMatrahi);
double AddLineIncomeTaxExemption(puantaj_record& Pj, const Brut2NetMasR& Mas, const Brut2NetTraR& line);

// Combines the allowances for private insurance (`Sbrut`) into one line with the exemption that they share.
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

// Whether the living allowance, which replaced the tax refund, is paid in this month.
bool IsAllowancePeriod(int Yil, int Ay, const TDataSet& Glob);
