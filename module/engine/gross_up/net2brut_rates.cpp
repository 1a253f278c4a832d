/*
 * Works out which part of a gross is left as net, and distributes a total gross wage over the wage
 * lines. SpreadWageTotal first gives exempt research lines a gross of their own, then divides the
 * rest by working hours and scales each line for the deductions it doesn't bear. The rates and the
 * ceiling switch must be set before, because they decide the shares.
 */
#include "module/engine/gross_up/net2brut_rates.h"

#include <cmath>

#include "module/engine/incentives/k5510m80.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/wage_conversion.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/line_amounts.h"

namespace {

struct Liabilities {
    bool ssk = true;
    bool tas = true;
    bool gv = true;
    bool dv = true;
};

// With a premium of 14%, savings of 1%, a tax of 15% and a stamp tax of 0.7%, the share is 1 -
// 0.14 - 0.01 - 0.15 - 0.007 + 0.15 * 0.15 = 0.7155. Above the ceiling, more pay costs no more
// premium, so that rate drops out.
double NetShare(const Net2BrutRates& rates, const Liabilities& line) {
    const double premium = line.ssk && !rates.CeilingReached ? rates.WorkerSgkRate : 0;
    const double savings = line.tas ? rates.WorkerTasRate : 0;
    const double tax = line.gv ? rates.IncomeTaxRate : 0;
    const double stamp = line.dv ? rates.StampTaxRate : 0;
    // Premiums are deducted before income tax, so that part of the pay isn't taxed.
    const double untaxed = MirvalenFlag("GVDENSSKDUSME") ? 0 : (premium + savings) * tax;
    return 1 - premium - savings - tax - stamp + untaxed;
}

// Whether the employee's research pay is fully exempt from income tax.
bool IsExemptResearch(const Brut2NetMasR& Mas) { return Mas.ARGE_MUAF_ORAN == 100 && !Mas.YERINDE_ARGE; }

bool GetsPartOfWage(const Brut2NetTraR& line, const WageSpread& spread) {
    return IsPay(line.tip) && line.deger != 0 && IsTimeMultiplier(line.carpan) &&
           (line.ssk_gun == 'H' || !spread.OnlyLinesWithoutDays);
}

}  // namespace

double NetShareOfFullLine(const Net2BrutRates& Rates) { return NetShare(Rates, Liabilities()); }

double NetShare(const Net2BrutRates& Rates, const Brut2NetMasR& Mas, const Brut2NetTraR& Line) {
    return NetShare(Rates, {.ssk = Line.ssk,
                            .tas = Line.tas,
                            .gv = Line.gv && !(Line.Maden != 'H' && IsExemptResearch(Mas)),
                            .dv = Line.dv});
}

// Keeps the net of the line equal to that of a fully liable one. With shares of 0.72 and 0.84, an
// amount of 840 becomes 720, and both leave 604.8.
void ScaleLineForTaxFlags(const Net2BrutRates& Rates, const Brut2NetMasR& Mas, Brut2NetTraR& Line) {
    Line.tutar *= NetShareOfFullLine(Rates) / NetShare(Rates, Mas, Line);
}

double WorkingDays(const Brut2NetMasR& Mas, const Brut2NetTraR& Line) {
    return Line.ssk_gun == 'H' && GetSetting_AYCALGUN2() ? 30 : Mas.CalismaGunu;
}

// Makes lines of different units comparable as weights. If a line counts 30 days and CalismaGunu
// is 26, 15 days weigh 15 * 26 / 30 = 13 days. For 'A' the two factors of `days` cancel out.
double WorkingHours(const Brut2NetMasR& Mas, const Brut2NetTraR& Line) {
    const double days = WorkingDays(Mas, Line);
    const double value = Line.deger * Line.carpan1 * Mas.CalismaGunu / days;
    switch (WageMultiplier(Line.carpan, Mas.ucret_nevi)) {
        case 'A': return HourlyToDailyAmount(value * days, Mas.GS);
        case 'G': return HourlyToDailyAmount(value, Mas.GS);
        case 'S': return value;
        default: return 0;
    }
}

void SpreadWageTotal(const Net2BrutRates& Rates, const TDataSet& Glob, Brut2NetInputs& Inputs, const WageSpread& Spread,
                     double TargetNet, double TotalGross) {
    const Brut2NetMasR& Mas = Inputs.mas;
    double hoursLeft = Spread.TotalHours;
    double grossLeft = TotalGross;

    // Research pay that is exempt from income tax needs less gross for its part of the net.
    Brut2NetTraR* lastResearch = nullptr;
    for (Brut2NetTraR& line : Inputs.lines) {
        if (!IsExemptResearch(Mas) || line.Maden != 'A' || !GetsPartOfWage(line, Spread)) continue;
        const double hours = WorkingHours(Mas, line);
        const double share = Spread.TotalHours == 0 ? 0 : hours / Spread.TotalHours;
        const double stamp = line.dv ? Rates.StampTaxRate : 0;
        const double premium = Rates.WorkerSgkRate;
        // Above the ceiling the premium is a fixed sum that is added to the net. Below it the
        // premium grows with the gross and belongs in the divisor.
        line.tutar =
            RoundAmount(Rates.CeilingReached
                            ? share * (TargetNet + Amount(Glob, u"SSK_TAV") * premium) / (1 - stamp)
                            : share * (TargetNet + TK5510M80::DoGetPrevious2MonthsTotalSarkanValue(Mas) * premium) /
                                  (1 - premium - stamp));
        hoursLeft -= hours;
        grossLeft -= line.tutar;
        lastResearch = &line;
    }
    // Research lines have taken all the hours, so the last one absorbs the difference to the
    // total. The return also prevents a division by 0 below; the tolerance covers inexact sums of
    // hours.
    if (hoursLeft <= 0.009) {
        if (lastResearch && TotalGross != grossLeft) lastResearch->tutar += grossLeft;
        return;
    }

    Brut2NetTraR* first = nullptr;
    double sum = 0;
    for (Brut2NetTraR& line : Inputs.lines) {
        if (!GetsPartOfWage(line, Spread) || (IsExemptResearch(Mas) && line.Maden == 'A')) continue;
        line.tutar = WorkingHours(Mas, line) / hoursLeft * grossLeft;
        ScaleLineForTaxFlags(Rates, Mas, line);
        line.tutar = RoundAmount(line.tutar);
        sum += line.tutar;
        if (!first) first = &line;
    }
    // Adds what rounding left over to the first line. A rest of more than 1 comes from lines that bear other
    // deductions, and stays.
    const double rest = RoundAmount(grossLeft - sum);
    // 100 spread over three equal lines gives 33.33 each, and the first becomes 33.34.
    if (first && std::fabs(rest) >= 0.01 && std::fabs(rest) <= 1) first->tutar += rest;
}
