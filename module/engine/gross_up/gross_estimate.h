#pragma once

#include <functional>

#include "module/engine/gross_up/net2brut_rates.h"

// Where the search for a gross begins: a formula for one tax bracket, tried bracket by bracket against the engine.
class GrossEstimate {
public:
    struct Month {
        double Net = 0;
        double Days = 0;           // whole ones, 30 at most
        double CarriedExcess = 0;  // premium base that earlier months left over the ceiling
    };
    // What the engine makes of a gross.
    struct Trial {
        double Net = 0;
        double TaxBase = 0;
    };

    // Leaves the tax rate and the ceiling of its last formula in the rates.
    GrossEstimate(const TDataSet& Glob, const TDataSet& Gelir, const Brut2NetMasR& Mas, const Month& month,
                  Net2BrutRates& Rates);

    double Find(const std::function<Trial(double gross)>& calculate);

private:
    double BracketLimit(int bracket) const;
    double BracketRate(int bracket) const;
    int FirstBracket() const;
    double Deductions() const;
    double BracketCorrection(int first, int bracket) const;
    double EstimateGrossForNet(int bracket, double correction);

    const TDataSet& Glob;
    const TDataSet& Gelir;
    const Brut2NetMasR& Mas;
    const Month month_;
    Net2BrutRates& rates_;
    const double priorBase_;
};
