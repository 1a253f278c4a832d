#pragma once

#include <optional>
#include <vector>

#include "module/engine/gross_up/amount_search.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/gross_up/net2brut_rates.h"
#include "platform/runtime/exceptions.h"

// Thrown when the amount of a payroll line has no influence on the net pay, so that its gross can't be found. The
// message names the line.
EXCEPTION_CLASS(ELineHasNoEffect, Exception);

struct Net2BrutRequest {
    double Net = 0;
    // The net and the gross are for one unit of the employee's wage: a month, a day or an hour. Otherwise they are what
    // this month pays.
    bool PerWageUnit = false;
    bool NetToGrossDays = false;  // count working days as LoadBrut2NetInputs does with `NetToGross`
    // Leaves Inputs->mas.DoNotUseSarkanValues as it is. Otherwise the company's parameter sets it.
    bool KeepCarriedSwitch = false;
    bool KeepPetition = false;
    bool DropExemptionLines = false;
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;
    bool IsOwedWage = false;                 // the net is what a difference payroll owes on the wage lines
    const Brut2NetInputs* Inputs = nullptr;  // when null, they are read
};

struct Net2BrutResult {
    double Brut = 0;  // 0 when the employee-month has no payroll lines
    double Net = 0;   // the net of the month for which the gross was searched
    Net2BrutRates Rates;
    int Calculations = 0;
};

// Finds the gross wage that pays the net in the employee-month `SicilAy`. Changes neither an open row nor the database.
Net2BrutResult CalculateNet2Brut(const TDataSet& SicilAy, const PayrollParameters& P, const Net2BrutRequest& Request);

// The amount that is searched: that of one payroll line, or the total of the wage lines.
struct SearchedAmount {
    int tip = Earning;
    int sira_no = 1;
    std::optional<WageSpread> SpreadOfWage;
    std::vector<double> Shares;  // each line's share of the amount; empty when one line gets all
    bool ExcludeMinimumWageExemptions = false;
    bool IgnoreClosedParts = false;  // calculates a whole month even when parts of it are closed
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;
};
// Searches from `Amount` on until the month pays `Target`, and leaves the amounts that it found in the lines of
// `Inputs`. Returns `Amount` unchanged when the searched line isn't among them.
FoundAmount SearchLineAmountForNet(const TDataSet& SicilAy, const PayrollParameters& P, Brut2NetInputs& Inputs,
                                   const SearchedAmount& Searched, double Amount, double Target, Net2BrutRates& Rates);

// The part of the minimum living allowance that is paid on top of an agreed net wage.
double MinLivingAllowanceForNet(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas,
                                double ResearchRemission = 0);
// Returns the same for this employee-month, but 0 when the agreed net already includes the allowance, or when no net is
// agreed.
double AllowanceOnTopOfNet(const TDataSet& SicilAy, const puantaj_record& Pj, const PayrollParameters& P,
                           const Brut2NetMasR& Mas, bool Fark = false);

// Employees had to ask for a certain tax reduction. Where the law no longer grants it, clears their petition unless
// `keep` is set.
void ClearPetitionWhenAbolished(Brut2NetMasR& Mas, const TDataSet& Glob, bool keep);
