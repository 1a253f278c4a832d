#pragma once

#include "module/engine/calculation/brut2net_inputs.h"

// What of the last lira of gross the month's deductions take, as fractions. A calculation from net to gross leaves them
// for the spreading of its total.
struct Net2BrutRates {
    bool CeilingReached = false;  // then the last lira pays no premium
    double WorkerSgkRate = 0;
    double WorkerTasRate = 0;  // savings fund, until June 2000
    double IncomeTaxRate = 0;
    double StampTaxRate = 0;
};

// What reaches the employee of each lira of a line with its own liabilities, and of one that bears every deduction.
double NetShare(const Net2BrutRates& Rates, const Brut2NetMasR& Mas, const Brut2NetTraR& Line);
double NetShareOfFullLine(const Net2BrutRates& Rates);

// Brings a line that was grossed up as if it bore every deduction to the gross that its own liabilities need.
void ScaleLineForTaxFlags(const Net2BrutRates& Rates, const Brut2NetMasR& Mas, Brut2NetTraR& Line);

// Wage lines are those of multiplier A, G, S or U; U follows the employee's wage kind.
bool IsWageMultiplier(char carpan);
char WageMultiplier(const Brut2NetMasR& Mas, char carpan);
// The working days that a month has for a line, and the hours of work that the line stands for.
double WorkingDays(const Brut2NetMasR& Mas, const Brut2NetTraR& Line);
double WorkingHours(const Brut2NetMasR& Mas, const Brut2NetTraR& Line);

struct WageSpread {
    bool OnlyLinesWithoutDays = false;  // lines that count premium days keep their amounts
    double TotalHours = 0;              // of all lines that share
};
// Gives the wage lines amounts that are together the total gross, by their hours.
void SpreadWageTotal(const Net2BrutRates& Rates, const TDataSet& Glob, Brut2NetInputs& Inputs, const WageSpread& Spread,
                     double TargetNet, double TotalGross);
