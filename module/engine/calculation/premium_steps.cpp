/*
 * Calculates the premium side of a month's payroll: the rates, the premiums of each insurance
 * branch, the premium base and tax exemption of single lines, and the research step.
 * SetPremiumRates leaves the summed rates in the record and CalculatePremiumsByBranch reads them
 * from there, so the rates have to be set first. Both take the rates of single branches from
 * PremiumMonth, which holds the rules on status, document kind and date. Results go into the
 * record that is passed in. The helpers for lines add to running sums, so a line handed over twice
 * counts twice.
 */
#include "module/engine/calculation/premium_steps.h"

#include <algorithm>
#include <cmath>

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/incentives/arge.h"
#include "module/engine/calculation/muafiyet.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "platform/runtime/rounding.h"
#include "module/common/unchanged_payroll.h"

namespace {

// Percentages. A default rate is 0 on both sides, and PremiumMonth returns it where a branch has
// no premium.
struct BranchRate {
    double worker = 0;
    double employer = 0;
};

// The rates and rules by which the premiums of a month are calculated.
struct PremiumMonth {
    // Members are initialised in the order of their declaration, so `since2011` must stay declared
    // before `isApprenticeInsured`, which reads it. The company's reduction is queried only when
    // the incentive applies; otherwise it is 0 and changes no rate.
    PremiumMonth(const Brut2NetMasR& mas, const PayrollParameters& parameters, int year, int month, bool incentive)
        : Mas(mas),
          P(parameters),
          since2011(FirstDayOfMonth(year, month) >= EncodeDate(2011, 3, 1)),
          hasUnemploymentPremium(FirstDayOfMonth(year, month) >= EncodeDate(2000, 6, 1)),
          isApprenticeInsured((mas.SSK_BELGE == u"42" || mas.SSK_BELGE == u"43") || !since2011),
          hasOnlySicknessPremium(mas.ssk_durum == 'N' && mas.SSK_BELGE == u"21"),
          employerRateReduction(incentive ? ReadEmployerReduction() : 0) {}

    // The column name is made of the side, the branch and the status: ReadRate("HAS", "CIR") reads
    // ISCI_HAS_CIR for the worker and ISVR_HAS_CIR for the employer.
    BranchRate ReadRate(const char* branch, const char* status) const {
        const QString column = u'_' + QLatin1StringView(branch) + u'_' + QLatin1StringView(status);
        return {Amount(*P.Glob, u"ISCI"_s + column), Amount(*P.Glob, u"ISVR"_s + column)};
    }
    const char* Status() const { return Mas.ssk_durum == 'Y' ? "YAB" : "NOR"; }
    BranchRate MaternityRate() const { return ReadRate("ANA", Status()); }
    BranchRate InvalidityRate() const { return ReadRate("MAL", Status()); }
    BranchRate SicknessRate() const { return Mas.TERORLE_MUCADELE ? BranchRate() : ReadRate("HAS", Status()); }
    BranchRate UnemploymentRate() const {
        return hasUnemploymentPremium && !Mas.TERORLE_MUCADELE ? ReadRate("ISZ", Status()) : BranchRate();
    }
    BranchRate ApprenticeSicknessRate() const {
        return Mas.TERORLE_MUCADELE || !isApprenticeInsured ? BranchRate() : ReadRate("HAS", "CIR");
    }
    BranchRate PensionerRate() const { return ReadRate("SGDP", "EME"); }

    // References, not copies: both objects have to outlive the PremiumMonth.
    const Brut2NetMasR& Mas;
    const PayrollParameters& P;
    bool since2011;               // from March 2011, when the rules for insuring apprentices changed
    bool hasUnemploymentPremium;  // unemployment premiums exist since June 2000
    // Before March 2011 this is true for every document kind, from then on only for kinds 42 and
    // 43.
    bool isApprenticeInsured;
    bool hasOnlySicknessPremium;   // normal insurance status with document kind 21
    double employerRateReduction;  // taken off the employer's unemployment rate, in percentage points

private:
    double ReadEmployerReduction() const {
        const QString select = Sql(u"SELECT SSK_ISZ_ISVR_TESVIK_ORANI FROM SIRKET WHERE ISYERI = %1", CurrentCompany());
        return UnchangedPayroll::Once(select, [&] { return ReadNumber(select); });
    }
};

}  // namespace

// Adds to the two summed rates in the record instead of replacing them, so whatever they hold on
// entry stays in the result. A status other than C, E, N or Y adds no branch rate.
void SetPremiumRates(puantaj_record& Pj, const Brut2NetMasR& Mas, const PayrollParameters& P, int Yil, int Ay,
                     bool IssizlikTesvik, bool K5510M80) {
    const PremiumMonth month(Mas, P, Yil, Ay, IssizlikTesvik);
    const TDataSet& company = *P.Sirket;
    const auto add = [&Pj](const BranchRate& rate) {
        Pj.ssk_isci_oran += rate.worker;
        Pj.ssk_isvr_oran += rate.employer;
    };

    switch (Mas.ssk_durum) {
        case 'C': add(month.ApprenticeSicknessRate()); break;
        case 'E':
            add(month.PensionerRate());
            Pj.maden_oran = Pj.ssk_isvr_oran;
            break;
        case 'N':
        case 'Y': {
            add(month.SicknessRate());
            // Read even when only the sickness premium is due, because the mining rate below is
            // derived from it.
            const double invalidity = month.InvalidityRate().employer;
            if (!month.hasOnlySicknessPremium) {
                add(month.MaternityRate());
                add(month.InvalidityRate());
                add(month.UnemploymentRate());
            }
            if (Mas.ssk_durum == 'N' && month.hasUnemploymentPremium && !Mas.TERORLE_MUCADELE &&
                month.employerRateReduction > 0)
                Pj.ssk_isvr_oran -= month.employerRateReduction;
            // Copied before the accident rate is added further down, because mining can have an
            // accident rate of its own.
            Pj.maden_oran = Pj.ssk_isvr_oran;
            const double miningInvalidity = Amount(company, u"MADENMALULORAN");
            const double ownInvalidity = Amount(company, u"MALULORAN");
            // Swaps the general invalidity rate for the company's own by adding the difference. An
            // employer's rate of 20 that includes 11 for invalidity becomes 20 + 13 - 11 = 22 when
            // the mining rate is 13. A rate of 0 means that there is none to swap, so the copied
            // rate stays.
            if (miningInvalidity != 0 && invalidity != 0 && !Pj.itibari && !Pj.Arge)
                Pj.maden_oran += miningInvalidity - invalidity;
            else if (ownInvalidity != 0 && invalidity != 0 && Pj.itibari)
                Pj.maden_oran += ownInvalidity - invalidity;
            break;
        }
    }

    // Without insurance the record keeps the accident rate that it had, and nothing more is added
    // to the employer's or the mining rate.
    if (!Mas.ssk) return;
    Pj.iskaz_oran = 0;
    const bool insuredAgainstAccidents = Mas.ssk_durum == 'N' || Mas.ssk_durum == 'Y' ||
                                         (Mas.ssk_durum == 'E' && K5510M80) ||
                                         (Mas.ssk_durum == 'C' && month.since2011);
    if (insuredAgainstAccidents) {
        // With 'S' the rate follows from the danger class: class 4 gives 4 / 2 + 1 = 3 percent,
        // and class 3 gives 2.5. With 'O' the company stores the rate itself. Any other letter
        // leaves it at 0.
        switch (Letter(company, u"SINIF_ORAN", 'S')) {
            case 'O': Pj.iskaz_oran = Amount(company, u"TEH_ORANI"); break;
            case 'S': Pj.iskaz_oran = Amount(company, u"SINIF") / 2 + 1; break;
        }
    }
    Pj.ssk_isvr_oran += Pj.iskaz_oran;
    // For pensioners without K5510M80 `iskaz_oran` is already 0, but without this check the
    // company's mining accident rate would still be added to their mining rate.
    if (Mas.ssk_durum != 'E' || K5510M80) {
        const double miningAccidents = Amount(company, u"MADENISKAZAORAN");
        Pj.maden_oran += miningAccidents == 0 || Pj.itibari || Pj.Arge ? Pj.iskaz_oran : miningAccidents;
    }
}

namespace {

// The worker's and the employer's premium of an insurance branch. The worker's is rounded, and the employer pays the
// rest of the total.
struct BranchPremium {
    double worker;
    double employer;
};

// When the employer's base is the higher one, the employer also pays the worker's rate on the
// difference. Rates of 5 and 7.5 on bases of 1000 and 1200 give the worker 50 and the employer 150
// - 50 = 100.
BranchPremium PremiumOf(const BranchRate& rate, double workerBase, double employerBase) {
    const double worker = RoundAmount(rate.worker * workerBase / 100);
    return {worker, (rate.worker + rate.employer) * employerBase / 100 - worker};
}

}  // namespace

// Needs the rates from SetPremiumRates and the premium bases in the record. The totals come from
// the summed rates, not from adding up the branches. The employer's base is split into leave and
// normal pay because leave can bear a different rate. Some branch amounts are calculated first in
// the general way and then overwritten for companies with their own invalidity or mining rates, so
// the order of the blocks matters.
void CalculatePremiumsByBranch(puantaj_record& Pj, const Brut2NetMasR& Mas, const PayrollParameters& P, int Yil, int Ay,
                               bool IssizlikTesvik, bool K5510M80) {
    const PremiumMonth month(Mas, P, Yil, Ay, IssizlikTesvik);
    const double workerBase = Pj.ssk_isci_mat_hes;
    const double employerBase = Pj.ssk_isvr_mat_hes;
    const double employerLeave = Pj.ssk_isvr_izin_hes;
    const double employerNormal = employerBase - employerLeave;
    const double workerRate = Pj.ssk_isci_oran;
    const double employerRate = Pj.ssk_isvr_oran;
    const double leaveRate = TPuantajHesap::DoGetIsverenOranForIsverenIzinPrimi(Pj, K5510M80);
    const double accidentBase = TPuantajHesap::DoGetIsKazalariMatrahi(employerBase, employerLeave, K5510M80);

    // Foreign employees paid no invalidity premium until 5 August 2003.
    const BranchRate invalidity = month.InvalidityRate();
    // The share of the days that lie in the first period: 4 days before the change and 16 after it
    // give 0.2. Employees without `YabanciOzel`, and months without such days, get 0, which also
    // avoids a division by zero.
    const auto shareBefore = [&Mas](double first, double second) {
        return Mas.YabanciOzel && first + second != 0 ? first / (first + second) : 0;
    };
    const double shareWithoutInvalidity =
        shareBefore(Pj.Yabanci1NGun + Pj.Yabanci1IGun, Pj.Yabanci2NGun + Pj.Yabanci2IGun);
    const double leaveShareWithoutInvalidity = shareBefore(Pj.Yabanci1IGun, Pj.Yabanci2IGun);

    Pj.ssk_isci_izin = TPuantajHesap::OranaGoreTutarBul(Pj.ssk_isci_izin_hes, workerRate);
    Pj.ssk_isvr_izin = TPuantajHesap::OranaGoreTutarBul(employerLeave, leaveRate);
    // Takes the invalidity rate off only for the share of days without it. With a worker's rate of
    // 14, of which 9 is for invalidity, a share of 0.2 and a base of 1000, this is (14 - 1.8) *
    // 1000 / 100 = 122.
    Pj.ssk_isci = (workerRate - shareWithoutInvalidity * invalidity.worker) * workerBase / 100;
    if (Mas.ssk_durum != 'E') {
        // Rounding to three places first turns a value such as 12.34499999 into 12.345, so that
        // floating-point noise doesn't decide the final rounding. Pensioners' amounts stay
        // unrounded here.
        Pj.ssk_isci = RoundAmount(RoundHalfAway(Pj.ssk_isci, 3));
        Pj.ssk_isci_izin = RoundAmount(Pj.ssk_isci_izin);
        Pj.ssk_isvr_izin = RoundAmount(Pj.ssk_isvr_izin);
    }

    const double bothInvalidity = invalidity.worker + invalidity.employer;
    const double leaveTotal =
        (leaveRate + workerRate - leaveShareWithoutInvalidity * bothInvalidity) * employerLeave / 100;
    const double normalTotal =
        (employerRate + workerRate - shareWithoutInvalidity * bothInvalidity) * employerNormal / 100;
    // The employer pays what the worker's rounded premium leaves of the total, so the two add up
    // to it.
    Pj.ssk_isvr = leaveTotal + normalTotal - Pj.ssk_isci;
    // The leave premium is part of the total and may not exceed it. This compares with the total
    // before mining, which may still replace `ssk_isvr` below. Leave amounts under 0.1 are left as
    // they are.
    if (Pj.ssk_isvr_izin > Pj.ssk_isvr && std::abs(Pj.ssk_isvr_izin) >= 0.1) Pj.ssk_isvr_izin = Pj.ssk_isvr;

    // `share` scales both bases, so that a branch can be charged for part of the days only.
    const auto calculate = [&](const BranchRate& rate, double& worker, double& employer, double share = 1) {
        const BranchPremium premium = PremiumOf(rate, share * workerBase, share * employerBase);
        worker = premium.worker;
        employer = premium.employer;
    };
    switch (Mas.ssk_durum) {
        case 'C': calculate(month.ApprenticeSicknessRate(), Pj.hastcir_isci, Pj.hastcir_isvr); break;
        case 'E': calculate(month.PensionerRate(), Pj.sgdp_isci, Pj.sgdp_isvr); break;
        case 'N':
        case 'Y': {
            calculate(month.MaternityRate(), Pj.analik_isci, Pj.analik_isvr);
            calculate(month.SicknessRate(), Pj.hastalik_isci, Pj.hastalik_isvr);
            calculate(invalidity, Pj.malul_isci, Pj.malul_isvr, 1 - shareWithoutInvalidity);
            BranchRate unemployment = month.hasOnlySicknessPremium ? BranchRate() : month.UnemploymentRate();
            if (Mas.ssk_durum == 'N' && month.employerRateReduction >= 1 && unemployment.employer != 0)
                unemployment.employer -= month.employerRateReduction;
            calculate(unemployment, Pj.isz_isci, Pj.isz_isvr);
            break;
        }
    }
    // For apprentices before March 2011 the field isn't written and keeps the value it had.
    if (Mas.ssk_durum != 'C' || month.since2011) Pj.iskaz_isvr = accidentBase * Pj.iskaz_oran / 100;

    // Invalidity rates of the company itself. 0 means that it has none, as in SetPremiumRates.
    const double ownInvalidity = Amount(*P.Sirket, u"MALULORAN");
    const double miningInvalidity = Amount(*P.Sirket, u"MADENMALULORAN");
    // The company's own rate takes the place of the employer's, and the worker's rate is added to
    // get the total. With 13 and 9 on a base of 1000 the total is 220; if the worker paid 90, the
    // employer's part is 130.
    if (Pj.itibari && ownInvalidity != 0)
        Pj.malul_isvr = (ownInvalidity + Amount(*P.Glob, u"ISCI_MAL_NOR")) * employerBase / 100 - Pj.malul_isci;

    // Has to be stored before the next line, because MadenIsveren subtracts `maden_isci`.
    Pj.maden_isci = TPuantajHesap::MadenIsci(Pj);
    Pj.maden_isvr = TPuantajHesap::MadenIsveren(Pj);
    if (Pj.maden_isvr_hes != 0) {
        // Charges the mining part of the normal base at the mining rate and the rest at the
        // employer's. For a normal base of 1000 with 400 from mining, a worker's rate of 14 and
        // employer's rates of 20 and 22, this is 600 * 34% + 400 * 36% = 348.
        const double miningTotal = (employerNormal - Pj.maden_isvr_hes) * (workerRate + employerRate) / 100 +
                                   Pj.maden_isvr_hes * (workerRate + Pj.maden_oran) / 100;
        Pj.ssk_isvr = leaveTotal + miningTotal - Pj.ssk_isci;
    }
    if (Mas.ssk_durum == 'N' && !Pj.itibari && !Pj.Arge) {
        // Replaces the amount from `calculate` in the same way: the mining part of the base takes
        // the company's mining invalidity rate, or the general one if it has none.
        Pj.malul_isvr = (invalidity.employer + invalidity.worker) * (employerBase - Pj.maden_isvr_hes) / 100 +
                        ((miningInvalidity != 0 ? miningInvalidity : invalidity.employer) + invalidity.worker) *
                            Pj.maden_isvr_hes / 100 -
                        Pj.malul_isci;
        const double miningAccidents = Amount(*P.Sirket, u"MADENISKAZAORAN");
        if (miningAccidents != 0)
            Pj.iskaz_isvr =
                (accidentBase - Pj.maden_isvr_hes) * Pj.iskaz_oran / 100 + miningAccidents * Pj.maden_isvr_hes / 100;
    }
}

// --- Lines ---

double AddLineToWorkerBase(puantaj_record& Pj, const Brut2NetMasR& Mas, const Brut2NetTraR& line, const TDataSet& Glob,
                           double& IzinSSKMatrahi, double& ArgeSSKMatrahi) {
    double forChildren = 0;
    const double exempt = line.MuafOran > 0 ? TSSKMuafiyet(Mas, line, Glob).DoGetMuafiyetTutar(forChildren) : 0;
    const double part = line.tutar - exempt;
    Pj.ssk_isci_mat_hes += part;
    const bool research = line.Maden == 'A';
    // A line that isn't exempt in full raises the worker's base in each case; the other sums
    // depend on its kind. A leave line ('I') also raises the leave base, but a research line among
    // them counts in neither IzinSSKMatrahi nor ArgeSSKMatrahi. Research lines marked 'H' stay out
    // of the research base too.
    if (line.ssk_gun == 'I') {
        Pj.ssk_isci_izin_hes += part;
        if (!research && !Mas.YERINDE_ARGE) IzinSSKMatrahi += part;
    } else if (research && line.ssk_gun != 'H') {
        ArgeSSKMatrahi += part;
    }
    return exempt;
}

double AddLineIncomeTaxExemption(puantaj_record& Pj, const Brut2NetMasR& Mas, const Brut2NetTraR& line) {
    double forChildren = 0;
    double exempt = 0;
    if (line.GVMuafDegerCarp) {
        // The limit holds for each day, piece or child, so it is multiplied by their number. When less than that was
        // paid, only the paid amount is exempt.
        Brut2NetTraR whole = line;
        // Works on a copy, so the caller's line keeps its limit for one unit. The absolute value
        // keeps a negative count from turning the sign of the limit.
        whole.gv_muaf *= std::fabs(CountExemptUnits(line));
        // The multiplied limit also bounds a negative exemption: a limit of 10 and 20 units give
        // 200, so the result can't fall below -200.
        exempt = std::max(TGelirVergisiMuafiyet(Mas, whole).DoGetMuafiyetTutar(forChildren), -whole.gv_muaf);
    } else {
        exempt = TGelirVergisiMuafiyet(Mas, line).DoGetMuafiyetTutar(forChildren);
    }
    Pj.top_gv_muaf += exempt;
    return exempt;
}

Brut2NetTraR BuildCarriedGrossLine(const Brut2NetInputs& Inputs) {
    Brut2NetTraR combined;
    for (const Brut2NetTraR& line : Inputs.lines) {
        if (!IsPay(line.tip) || !line.Sbrut || !line.ssk || !Inputs.mas.ssk) continue;
        // Summed before the assignment below, which overwrites `tutar`. The other fields come from
        // the last matching line, so lines of 100 and 50 give 150 with the second line's details.
        // Without a match the result is a default line.
        const double sum = combined.tutar + line.tutar;
        combined = line;
        combined.tutar = sum;
        combined.MuafOran = Inputs.mas.OZELSIGMUAFORAN;
        combined.MuafCarpan = Inputs.mas.OZELSIGMUAFCARPAN;
    }
    return combined;
}

// --- Research and development ---

void ApplyRndStep(puantaj_record& Pj, const Brut2NetMasR& Mas, const RndBases& Bases) {
    // Set before the early return, so that a month without research pay ends with a factor of 100
    // and no research premiums instead of old values.
    Pj.arge_katsayi_oran = 100;
    Pj.arge_ssk_isci = Pj.arge_ssk_isvr = 0;
    if (!TPuantajHesap::DoGetIsPuantajArge(Pj) || !TArge::DoGetIsSystemApplicable()) return;
    Pj.IsFullTimeArge = TArge::DoGetIsFullTimeArge(Pj, Mas);
    Pj.gv_mat_hes = TArge::DoControlGVMatHes(Pj);
    Pj.ASGUCRGV_MAT = TArge::DoControlASGUCRGVMatHes(Pj);
    // The carried amounts raise only the base of the research premium. The income-tax base below
    // is calculated from `ArgeSSKMatrahi` without them.
    const double carried =
        Pj.K5510M80_ARGE_BIRONCEKIAY_KULLANILAN_TUTAR + Pj.K5510M80_ARGE_IKIONCEKIAY_KULLANILAN_TUTAR;
    Pj.arge_ssk_mat =
        TArge::DoCalculateArgeSSKMat(Pj, Bases.ArgeSSKMatrahi + carried, Bases.IzinSSKMatrahi, Bases.SSKTavan, Mas);
    // This and the following calls receive the record with the results stored so far, so they have
    // to keep their order.
    Pj.arge_calisma_oran = TArge::DoCalculateArgeCalismaOrani(Mas, Pj, Bases.BrutGVMatrahi, Bases.BrutArgeGVMatrahi,
                                                              Bases.IzinGVMatrahi, Bases.SSKTavan);
    Pj.arge_muaf_oran = TArge::DoCalculateArgeMuafOrani(Mas);
    Pj.arge_katsayi_oran = TArge::DoCalculateArgeKatsayiOrani(Pj);
    Pj.arge_istisna_tutar = TArge::DoCalculateArgeIstisnaMatHes(Pj);
    Pj.arge_ssk_isci = TArge::DoCalculateArgeSSKIsci(Pj);
    Pj.arge_ssk_isvr = TArge::DoCalculateArgeSSKIsvr(Pj);
    Pj.arge_gv_mat_hes =
        TArge::DoCalculateArgeGVMatHes(Pj, Bases.ArgeSSKMatrahi, Bases.BrutArgeGVMatrahi, Bases.BrutGVMatrahi,
                                       Bases.IzinGVMatrahi, Bases.KesintiGVMuaf, Bases.SSKTavan, Mas);
    // Takes the current `arge_brut` as input and replaces it, so a second run would start from the
    // first one's result.
    Pj.arge_brut = TArge::DoCalculateArgeBrut(Pj, Pj.arge_brut, Bases.IzinSSKMatrahi, Mas);
}

bool IsAllowancePeriod(int Yil, int Ay, const TDataSet& Glob) {
    // The minimum wage's tax exemption has replaced the living allowance.
    if (IsYes(Glob, u"ASGUCRGV_MUAF")) return false;
    const int since = Count(Glob, u"OZIND_MAHSUP_YIL");
    // With a start in March 2008, February 2008 is still outside, while March 2008 and January
    // 2009 are inside.
    return Yil > since || (Yil == since && Ay >= Count(Glob, u"OZIND_MAHSUP_AY"));
}
