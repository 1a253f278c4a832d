#pragma once

#include <functional>

#include "module/engine/gross_up/net2brut_rates.h"

// Estimates the gross at which a search begins. The formula holds for one tax bracket, so the brackets are tried one
// after the other, and the engine checks each estimate.
class GrossEstimate {
public:
    struct Month {
        double Net = 0;
        double Days = 0;           // whole days, at most 30
        double CarriedExcess = 0;  // earnings above the premium ceiling that earlier months carried over
    };
    // The engine's results for a gross.
    struct Trial {
        double Net = 0;
        double TaxBase = 0;
    };

    // `Rates` receives the tax rate of the last estimate, and whether it reached the premium ceiling.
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
