/*
 * Turns an agreed net into an approximate gross by solving the net formula backwards for one tax
 * bracket. The search climbs from the bracket that the earlier tax base has reached, lets the
 * caller calculate each estimate, and stops once the net is within 4 of the target or there is no
 * further bracket to try. Each estimate also changes the caller's rates, so afterwards they
 * describe the last one.
 */
#include "module/engine/gross_up/gross_estimate.h"

#include <algorithm>

#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"

namespace {

constexpr int LastBracket = 8;
constexpr double NetTolerance = 4;

}  // namespace

// With SUDAN the tax base starts at 0 in each month, so earlier months don't raise the bracket.
GrossEstimate::GrossEstimate(const TDataSet& Glob, const TDataSet& Gelir, const Brut2NetMasR& Mas, const Month& month,
                             Net2BrutRates& Rates)
    : Glob(Glob),
      Gelir(Gelir),
      Mas(Mas),
      month_(month),
      rates_(Rates),
      priorBase_(MirvalenFlag("SUDAN") ? 0 : Mas.gv_mat) {}

double GrossEstimate::Find(const std::function<Trial(double gross)>& calculate) {
    const int first = FirstBracket();
    int bracket = first;
    double correction = 0;
    Trial trial;
    while (month_.Net - NetTolerance > trial.Net) {
        trial = calculate(EstimateGrossForNet(bracket, correction));
        if (!Mas.gelir_vergisi || bracket >= LastBracket || BracketLimit(bracket + 1) <= 0) break;
        correction = BracketCorrection(first, ++bracket);
    }
    bracket -= first < 1 || priorBase_ + trial.TaxBase <= BracketLimit(first) ? 1 : 2;
    const bool isBeyondFirst = bracket > first && BracketLimit(bracket) > 0;
    return EstimateGrossForNet(bracket, isBeyondFirst ? BracketCorrection(first, bracket) : 0);
}

double GrossEstimate::BracketLimit(int bracket) const { return Amount(Gelir, u"DEGER"_s + QString::number(bracket)); }
double GrossEstimate::BracketRate(int bracket) const {
    return Amount(Gelir, u"ORAN"_s + QString::number(bracket)) / 100;
}

// The tax bracket that the employee has reached before this month; 0 when he pays no income tax.
int GrossEstimate::FirstBracket() const {
    if (!Mas.gelir_vergisi) return 0;
    int bracket = 1;
    while (bracket < LastBracket && priorBase_ > BracketLimit(bracket)) ++bracket;
    return bracket;
}

// An allowance saves only the tax on it, so EstimateGrossForNet multiplies this by the rate. A
// monthly 300 counts as 300 / 30 * 15 = 150 for 15 days.
double GrossEstimate::Deductions() const {
    double monthly = Mas.indirim && Mas.ind_dilek && Mas.gelir_vergisi ? Amount(Glob, u"OZEL_IND") : 0;
    if (Mas.sakatlik_drc >= 1 && Mas.sakatlik_drc <= 3)
        monthly *= 1 + Count(Glob, u"SAKAT"_s + QString::number(Mas.sakatlik_drc));
    if (Mas.gocmen) monthly += Amount(Glob, u"GOCMEN_IND");
    return monthly / 30 * month_.Days;
}

// Returns how much less tax is due because the lower parts of the month's tax base are taxed at lower rates than that
// of `bracket`.
double GrossEstimate::BracketCorrection(int first, int bracket) const {
    // With limits of 100 and 300, rates of 15, 20 and 27% and an earlier base of 40, bracket 3
    // gives 0.12 * 60 + 0.07 * 200 = 21.2.
    double saved = (BracketRate(bracket) - BracketRate(first)) * (BracketLimit(first) - priorBase_);
    for (int lower = first + 1; lower < bracket; ++lower)
        saved += (BracketRate(bracket) - BracketRate(lower)) * (BracketLimit(lower) - BracketLimit(lower - 1));
    return saved;
}

// Calculates one gross with premiums on all of it, and one with premiums on the ceiling only. The smaller one is right.
double GrossEstimate::EstimateGrossForNet(int bracket, double correction) {
    if (bracket >= 1 && bracket < LastBracket) rates_.IncomeTaxRate = BracketRate(bracket);
    const double tax = rates_.IncomeTaxRate;
    const double premium = rates_.WorkerSgkRate;
    const double net = month_.Net - Deductions() * tax - correction;

    // NetShareOfFullLine reads this switch, so it must be set before each of the two divisions.
    rates_.CeilingReached = false;
    const double uncapped =
        ZeroIfNegative((net + month_.CarriedExcess * premium * (1 - tax)) / NetShareOfFullLine(rates_));

    rates_.CeilingReached = true;
    const double ceilingPremium = Amount(Glob, u"SSK_TAV") / 30 * month_.Days * premium;
    const double ceilingCost = MirvalenFlag("GVDENSSKDUSME") ? ceilingPremium : ceilingPremium * (1 - tax);
    const double capped = ZeroIfNegative((net + ceilingCost) / NetShareOfFullLine(rates_));

    // With a premium of 14%, a tax of 15%, a ceiling of 1000 for 30 days and no other deductions,
    // a net of 1462 gives 1462 / 0.731 = 2000 uncapped and (1462 + 119) / 0.85 = 1860 capped. The
    // ceiling is reached, and 1860 is returned.
    rates_.CeilingReached = uncapped > capped;
    return std::min(uncapped, capped);
}
