// The income-tax exemption of private-insurance premiums.

#include <algorithm>

#include "framework/data/xquery.h"
#include "module/common/company_parameters.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/insurance_limits.h"
#include "module/engine/calculation/premium_steps.h"

namespace {

// The private-insurance premium that is deducted from the employee's pay by a line with this exemption ratio.
double DeductionWithRatio(const Brut2NetInputs& Inputs, double ratio) {
    double amount = 0;
    // The ratio links a deduction to its exemption line. If several deductions have the same
    // ratio, the last positive one counts; they aren't added up.
    for (const Brut2NetTraR& line : Inputs.lines)
        if (line.tip == Deduction && line.MuafOran == ratio && line.tutar > 0) amount = line.tutar;
    return amount;
}

double MonthlyLimit(const TDataSet& Glob) {
    const double limit = Amount(Glob, u"MUAFASUCRET");
    return limit > 0 ? limit : Amount(Glob, u"ASG_UCRET");
}

}  // namespace

// Adds up what the lines claim, then cuts the sum to the limit and to the largest share of the
// wage. Needs `ssk_isci` and `SigortaMuafMat` in the record.
void ApplyPrivateInsuranceExemption(puantaj_record& Pj, const Brut2NetInputs& Inputs, const PayrollParameters& P,
                                    const QString& SicilNo, std::vector<InsuranceExemption>* SigortaMuafList) {
    const Brut2NetMasR& Mas = Inputs.mas;
    const double storedShare = Amount(*P.Glob, u"MAXSIGORTAMUAF");
    const double maxShare = storedShare > 0 ? storedShare : 10;
    std::vector<InsuranceExemption> exemptions;
    Pj.SigortaMuaf = 0;

    for (const Brut2NetTraR& line : Inputs.lines) {
        if (line.tip != Exemption || line.tutar <= 0) continue;
        // A ratio of 0 marks an exemption outside these limits. It goes straight into the month's
        // sum.
        if (line.MuafOran == 0) {
            double exempt = line.tutar;
            const double premium = Pj.ssk_isci + Mas.dev_ssk_isci_norm + Mas.dev_ssk_isci_izin;
            if (line.kykm_adi.contains(u"SIG") && Pj.ssk_isci > 0) exempt = std::min(exempt, premium);
            Pj.top_gv_muaf += exempt;
            continue;
        }
        if (MirvalenFlag("SIGORTABRUTLESTIR")) {
            Pj.SigortaMuaf += std::min(line.tutar, MonthlyLimit(*P.Glob));
        } else {
            const double deducted = DeductionWithRatio(Inputs, line.MuafOran);
            const double share = line.MuafOran / 100 * Pj.SigortaMuafMat;
            // The deducted premium uses up the share first. With a ratio of 5 and a base of 10000
            // the share is 500; a line of 400 and a deduction of 200 leave 300.
            Pj.SigortaMuaf += line.tutar + deducted > share ? share - deducted : line.tutar;
        }
        exemptions.push_back({line.MuafOran, line.tutar});
    }

    double limit = MonthlyLimit(*P.Glob);
    double used = Mas.DogrudanGider;
    // Limit and used amount change to the year together, as they are subtracted from each other
    // below.
    if (Pj.SigortaMuaf + used > 0 && !LimitsInsuranceByMonth(*P.KodPrm)) {
        TXQuery year(nullptr);
        const QString Isyeri = Text(*P.Sirket, u"ISYERI");
        limit = GetYearlyInsuranceExemptionLimit(year, Isyeri);
        used += SumDirectExpensesOfYear(year, Isyeri, SicilNo);
    }
    Pj.SigortaMuaf = ZeroIfNegative(std::min(Pj.SigortaMuaf, limit - used));
    // Direct expenses count towards this share too: with 10 percent of 10000 and expenses of 300,
    // at most 700 stays exempt.
    const double largest = maxShare * Pj.SigortaMuafMat / 100;
    if (Pj.SigortaMuaf + Mas.DogrudanGider > largest) Pj.SigortaMuaf = ZeroIfNegative(largest - Mas.DogrudanGider);
    Pj.top_gv_muaf += Pj.SigortaMuaf;

    if (!SigortaMuafList) return;
    double left = Pj.SigortaMuaf;
    // Hands the final amount out in line order: 700 over claims of 500 and 400 gives 500 and 200,
    // if their ratios allow it.
    for (InsuranceExemption& exemption : exemptions) {
        exemption.amount = std::min({left, exemption.ratio * Pj.SigortaMuafMat / 100, exemption.amount});
        left = ZeroIfNegative(left - exemption.amount);
    }
    *SigortaMuafList = std::move(exemptions);
}
