#pragma once

#include "module/engine/calculation/brut2net_inputs.h"

// The share of the last lira of gross that each deduction takes. A calculation from net to gross fills them in, and
// SpreadWageTotal needs them.
struct Net2BrutRates {
    bool CeilingReached = false;  // if so, no premium is paid on the last lira
    double WorkerSgkRate = 0;
    double WorkerTasRate = 0;  // savings fund, until June 2000
    double IncomeTaxRate = 0;
    double StampTaxRate = 0;
};

// The share of each gross lira that reaches the employee: for a line that bears only some deductions, and for one that
// bears them all.
double NetShare(const Net2BrutRates& Rates, const Brut2NetMasR& Mas, const Brut2NetTraR& Line);
double NetShareOfFullLine(const Net2BrutRates& Rates);

// Corrects the gross of a line that was calculated as if it bore every deduction, when it bears only some.
void ScaleLineForTaxFlags(const Net2BrutRates& Rates, const Brut2NetMasR& Mas, Brut2NetTraR& Line);

// The number of working days that a month has for this line, and the number of working hours that the line pays.
double WorkingDays(const Brut2NetMasR& Mas, const Brut2NetTraR& Line);
double WorkingHours(const Brut2NetMasR& Mas, const Brut2NetTraR& Line);

struct WageSpread {
    bool OnlyLinesWithoutDays = false;  // lines that count premium days keep their amounts
    double TotalHours = 0;              // of all lines that get a part of the wage
};
// Divides the total gross among the wage lines by their hours.
void SpreadWageTotal(const Net2BrutRates& Rates, const TDataSet& Glob, Brut2NetInputs& Inputs, const WageSpread& Spread,
                     double TargetNet, double TotalGross);
