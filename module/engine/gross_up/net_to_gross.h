#pragma once

#include <optional>
#include <vector>

#include "module/engine/gross_up/amount_search.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/gross_up/net2brut_rates.h"
#include "platform/runtime/exceptions.h"

// The amount of a payroll line has no influence on the net pay that it should bring about. Names the line.
EXCEPTION_CLASS(ELineHasNoEffect, Exception);

struct Net2BrutRequest {
    double Net = 0;
    // The net and the gross are those of the employee's wage kind: a month, a day or an hour. Otherwise the month's.
    bool PerWageUnit = false;
    bool NetToGrossDays = false;  // how the loader counts working days
    // Inputs.mas.DoNotUseSarkanValues counts as it is; otherwise the company's parameter decides.
    bool KeepCarriedSwitch = false;
    bool KeepPetition = false;
    bool DropExemptionLines = false;
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;
    bool IsOwedWage = false;                 // the net is what a difference owes on the employee's wage lines
    const Brut2NetInputs* Inputs = nullptr;  // none to have them read
};

struct Net2BrutResult {
    double Brut = 0;  // 0 when the employee-month has no payroll lines
    double Net = 0;   // of the month: what was searched for
    Net2BrutRates Rates;
    int Calculations = 0;
};

// The gross wage that pays the net. SicilAy is the employee-month. Changes no open row and writes nothing.
Net2BrutResult CalculateNet2Brut(const TDataSet& SicilAy, const PayrollParameters& P, const Net2BrutRequest& Request);

// What is searched: one payroll line, or the total of the wage lines.
struct SearchedAmount {
    int tip = Earning;
    int sira_no = 1;
    std::optional<WageSpread> SpreadOfWage;
    std::vector<double> Shares;  // what each line gets of the amount; none when it is that of one line
    bool ExcludeMinimumWageExemptions = false;
    bool IgnoreClosedParts = false;  // also while the month is paid in parts
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;
};
// Searches from `Amount` on until the month pays `Target`, and leaves the lines with what was found. An amount whose
// line isn't among the inputs comes back as it is.
FoundAmount SearchLineAmountForNet(const TDataSet& SicilAy, const PayrollParameters& P, Brut2NetInputs& Inputs,
                                   const SearchedAmount& Searched, double Amount, double Target, Net2BrutRates& Rates);

// The part of the minimum living allowance that a month agreed as net pays on top of its wage.
double MinLivingAllowanceForNet(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas,
                                double ResearchRemission = 0);
// The same for this employee-month, or 0 when the agreed net contains it.
double AllowanceOnTopOfNet(const TDataSet& SicilAy, const puantaj_record& Pj, const PayrollParameters& P,
                           const Brut2NetMasR& Mas, bool Fark = false);

// Where the law no longer grants the tax reduction that employees had to ask for, nobody has asked.
void ClearPetitionWhenAbolished(Brut2NetMasR& Mas, const TDataSet& Glob, bool keep);
