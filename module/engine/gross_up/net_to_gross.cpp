#include "module/engine/gross_up/net_to_gross.h"

#include <algorithm>
#include <cmath>

#include "framework/foundation/amounts.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/gross_up/gross_estimate.h"
#include "module/engine/gross_up/step_search.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/engine/incentives/terkin_hesaplayici.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/wage_conversion.h"
#include "module/engine/lines/line_amounts.h"

namespace {

// The number of days that the month's wage pays. For a whole month, it is the number of working days that the company
// counts.
double WageDays(const puantaj_record& Pj, const Brut2NetMasR& Mas, const TDataSet& Sirket,
                double daysOfEarlierParts = 0) {
    const double days = Pj.ssk_norm_gun + Pj.ssk_izin_gun + daysOfEarlierParts;
    const bool wholeFebruary = Count(Sirket, u"SIMDIKIAY") == 2 && days >= 28;
    return days <= 0 || days >= 30 || wholeFebruary ? Mas.CalismaGunu : days;
}

bool IsNetAgreed(const TDataSet& SicilAy) { return IsYes(SicilAy, u"NETTENGIT"); }

struct MinimumWageExemptions {
    bool incomeTax;
    bool stampTax;
};
MinimumWageExemptions ExemptionsOf(const TDataSet& SicilAy, const TDataSet& Glob) {
    const bool applies = IsYes(SicilAy, u"S_YEDEK2");
    return {applies && IsYes(Glob, u"ASGUCRGV_MUAF"), applies && IsYes(Glob, u"ASGUCRDV_MUAF")};
}

double ExemptedTaxes(const TDataSet& SicilAy, const TDataSet& Glob, const puantaj_record& Pj) {
    const MinimumWageExemptions exempt = ExemptionsOf(SicilAy, Glob);
    return (exempt.incomeTax ? Pj.ASGUCRGV_IND : 0) + (exempt.stampTax ? Pj.ASGUCRDV_IND : 0);
}

// Whether the employee has an agreed monthly net, but is paid for only a part of the month. The net is then divided by
// days, without the minimum wage's tax exemptions.
bool IsPartOfNetAgreedMonth(const TDataSet& SicilAy, double days) {
    return days < 30 && Letter(SicilAy, u"UCRET_NEVI", 'A') == 'A' && IsNetAgreed(SicilAy);
}

Brut2NetRequest RequestFor(const TDataSet& SicilAy, const SearchedAmount& searched, Brut2NetInputs& inputs) {
    return {.SicilNo = Text(SicilAy, u"SICILNO"),
            .IgnoreClosedParts = searched.IgnoreClosedParts,
            .Fark = searched.Fark,
            .FarkYil = searched.FarkYil,
            .FarkAy = searched.FarkAy,
            .Inputs = &inputs};
}

void ShareOut(Brut2NetInputs& inputs, const std::vector<double>& shares, double wage) {
    for (size_t i = 0; i < shares.size(); ++i)
        if (shares[i] != 0) inputs.lines[i].tutar = wage * shares[i];
}

class LineSearch {
public:
    LineSearch(const TDataSet& SicilAy, const PayrollParameters& P, Brut2NetInputs& inputs,
               const SearchedAmount& searched, Net2BrutRates& rates)
        : SicilAy(SicilAy), P(P), inputs_(inputs), searched_(searched), rates_(rates), spreadRates_(rates) {
        for (Brut2NetTraR& line : inputs.lines)
            if (!searched.SpreadOfWage && !line_ && line.tip == searched.tip && line.sira_no == searched.sira_no)
                line_ = &line;
    }

    FoundAmount Find(double start, double target) {
        if (!line_ && !searched_.SpreadOfWage) return {.amount = start};
        return Finish(Walk(start, target), target);
    }

    double Walk(double start, double target) {
        return WalkToTarget({.CalculatePaid = [&](double amount) { return Calculate(amount, target); },
                             .Target = target,
                             .FallsWithAmount = IsInKind(),
                             .HasCents = Count(*P.Sirket, u"AYFLAG") == 100},
                            start);
    }

    // Rounds the amount at which the walk ended, and searches on from there only if it doesn't pay the target.
    FoundAmount Finish(double walked, double target) {
        const double direction = IsInKind() ? -1 : 1;
        const auto calculate = [&](double amount) {
            const double difference = Calculate(amount, target) - target;
            return Probe{direction * difference, direction * Slope()};
        };
        FoundAmount found = FindAmount(RoundAmount(walked), AmountDecimals(), calculate);
        if (!found.hasInfluence) RefuseLine();
        if (found.amount != lastAmount_) calculate(found.amount);
        found.runs = runs_;
        return found;
    }

    double DifferenceOf(double amount, double target) { return RoundAmount(Calculate(amount, target) - target); }

    int Runs() const { return runs_; }

private:
    // Whether the line is a benefit in kind. Its deductions are taken from the cash pay, so the higher its amount, the
    // less is paid out.
    bool IsInKind() const { return line_ && !line_->nakdi; }

    // Returns what the month pays with that amount, counted in the same way as the target.
    double Calculate(double amount, double target) {
        lastAmount_ = amount;
        ++runs_;
        if (searched_.SpreadOfWage)
            SpreadWageTotal(spreadRates_, *P.Glob, inputs_, *searched_.SpreadOfWage, target, amount);
        else if (!searched_.Shares.empty())
            ShareOut(inputs_, searched_.Shares, amount);
        else
            line_->tutar = amount;
        CalculateBrut2Net(Pj, P, RequestFor(SicilAy, searched_, inputs_));
        rates_.CeilingReached = Pj.tavdan;
        rates_.IncomeTaxRate = Pj.gv_mat_hes <= 0 ? 0 : Pj.gv_tut / Pj.gv_mat_hes;

        double paid = Pj.istihkak + AllowanceOnTopOfNet(SicilAy, Pj, P, inputs_.mas, searched_.Fark);
        if (searched_.ExcludeMinimumWageExemptions && !searched_.Fark &&
            IsPartOfNetAgreedMonth(SicilAy, WageDays(Pj, inputs_.mas, *P.Sirket)))
            paid -= ExemptedTaxes(SicilAy, *P.Glob, Pj);
        return paid;
    }

    // What the next lira of the amount adds to the net pay.
    double Slope() const {
        Net2BrutRates marginal = rates_;
        marginal.WorkerSgkRate = Pj.ssk_isci_oran / 100;
        marginal.IncomeTaxRate =
            Pj.gv_tut > 0 ? TPuantajHesap::GelirVergisiHesapla(Pj.gv_mat + Pj.gv_mat_hes, 1, *P.Gelir) : 0;
        if (Pj.dv_tut <= 0) marginal.StampTaxRate = 0;
        if (!line_) return NetShareOfFullLine(marginal);
        return NetShare(marginal, inputs_.mas, *line_) - (line_->nakdi ? 0 : 1);
    }

    [[noreturn]] void RefuseLine() const {
        const QString line =
            line_ ? u"%1/%2 numaralı \"%3\" kaleminin"_s.arg(line_->tip).arg(line_->sira_no).arg(line_->kykm_adi)
                  : u"ücret kalemlerinin"_s;
        throw ELineHasNoEffect(
            u"%1 sicil numaralı personelin brütü hesaplanamadı, çünkü %2 tutarı ne olursa olsun net ücreti "
            "aynı kalıyor. Kalemin tanımını 21 numaralı programda kontrol ediniz."_s.arg(Text(SicilAy, u"SICILNO"),
                                                                                         line));
    }

    const TDataSet& SicilAy;
    const PayrollParameters& P;
    Brut2NetInputs& inputs_;
    const SearchedAmount& searched_;
    Net2BrutRates& rates_;
    // These rates stay the same for all amounts that are tried, so that the net depends on the total alone.
    const Net2BrutRates spreadRates_;
    Brut2NetTraR* line_ = nullptr;
    puantaj_record Pj;
    double lastAmount_ = 0;
    int runs_ = 0;
};

double SavingsFundRate(const TDataSet& SicilAy, const PayrollParameters& P, const Brut2NetMasR& Mas) {
    if (!IsYes(SicilAy, u"TAS_VAR") ||
        PeriodNumber(Count(*P.Sirket, u"SIMDIKIYIL"), Count(*P.Sirket, u"SIMDIKIAY")) >= PeriodNumber(2000, 6))
        return 0;
    switch (Mas.ssk_durum) {
        case 'C': return Amount(*P.Glob, u"ISCI_TAS_CIR") / 100;
        case 'E': return Amount(*P.Glob, u"ISCI_TAS_EME") / 100;
        case 'N': return Amount(*P.Glob, u"ISCI_TAS_NOR") / 100;
        case 'Y': return Amount(*P.Glob, u"ISCI_TAS_YAB") / 100;
        default: return 0;
    }
}

// One calculation from net to gross. Usually a single wage line replaces the employee's earnings, and its amount is
// searched.
class Net2Brut {
public:
    Net2Brut(const TDataSet& SicilAy, const PayrollParameters& P, const Net2BrutRequest& request)
        : SicilAy(SicilAy), P(P), R(request) {}

    Net2BrutResult Calculate() {
        if (!PrepareInputs()) return {};
        searched_ = {.ExcludeMinimumWageExemptions = true, .Fark = R.Fark, .FarkYil = R.FarkYil, .FarkAy = R.FarkAy};
        if (R.PerWageUnit && !R.Fark) RestoreWholeMonth();
        CalculateMonth();
        days_ = WageDays(Pj, Mas, *P.Sirket);
        ReplaceEarnings();
        ReadRates();
        result_.Net = R.Net;
        if (!R.PerWageUnit) {
            Find();
        } else if (!IsPartOfNetAgreedMonth(SicilAy, days_)) {
            result_.Net = RoundAmount(ToAmountOfMonth(R.Net));
            Find();
        } else {
            FindWageOfPart();
        }
        return result_;
    }

private:
    void CalculateMonth() {
        CalculateBrut2Net(Pj, P, RequestFor(SicilAy, searched_, inputs_));
        ++result_.Calculations;
    }

    void Find() {
        const double start = EstimateGross();
        LineSearch search(SicilAy, P, inputs_, searched_, result_.Rates);
        const double walked = search.Walk(start, result_.Net);
        if (R.PerWageUnit)
            FindWageOfUnit(search, walked);
        else
            result_.Brut = search.Finish(walked, result_.Net).amount;
        result_.Calculations += search.Runs();
    }

    // The exemptions of a whole month can't exceed the taxes on the wage that is searched, so the search is repeated
    // until the net stays the same. It begins with the taxes on the stored wage, if there is one.
    void FindWageOfPart() {
        constexpr int mostTries = 20;
        for (int tries = 0; tries < mostTries; ++tries) {
            const double net = RoundAmount(ToAmountOfMonth(R.Net - ExemptionsOfWholeMonth()));
            if (tries > 0 && net == result_.Net) return;
            result_.Net = net;
            Find();
            CalculateMonth();
        }
    }

    // The wage of a day or an hour is rounded to cents. Multiplied by the month's days or hours, it may pay a little
    // more or less than the target.
    void FindWageOfUnit(LineSearch& search, double walked) {
        const auto tryWage = [&](double ofMonth) {
            result_.Brut = RoundAmount(ofMonth / ToAmountOfMonth(1));
            return search.DifferenceOf(RoundAmount(ToAmountOfMonth(result_.Brut)), result_.Net);
        };
        if (tryWage(walked) != 0) tryWage(search.Finish(walked, result_.Net).amount);
    }

    bool PrepareInputs() {
        if (R.Inputs)
            inputs_ = *R.Inputs;
        else if (!LoadBrut2NetInputs(
                     inputs_, *P.Sirket,
                     {.SicilNo = Text(SicilAy, u"SICILNO"), .Fark = R.Fark, .FarkYil = R.FarkYil, .FarkAy = R.FarkAy},
                     R.NetToGrossDays))
            return false;
        if (!R.KeepCarriedSwitch)
            Mas.DoNotUseSarkanValues = TK5510M80::DoGetParamSarkanTutarlarNeteEklenmesin(*P.KodPrm);
        return true;
    }

    // A wage holds for a whole month, so this gives back the exemptions and tax brackets that the month's closed parts
    // have used.
    void RestoreWholeMonth() {
        const double days = Mas.dev_normal_gun + Mas.Dev_izin_gun;
        searched_.IgnoreClosedParts = RestoreStartOfMonth(Mas, *P.Sirket, Text(SicilAy, u"SICILNO"));
        if (searched_.IgnoreClosedParts) daysOfEarlierParts_ = days;
    }

    // Converts a monthly, daily or hourly wage to the amount that it pays for the employee's days in this month.
    double ToAmountOfMonth(double wage) const {
        switch (Letter(SicilAy, u"UCRET_NEVI", 'A')) {
            case 'G': return wage * days_;
            case 'S': return wage * HourlyToDailyAmount(days_, Mas.GS);
            default: return wage * days_ / Mas.CalismaGunu;
        }
    }

    double ExemptionsOfWholeMonth() const {
        const int year = Count(*P.Sirket, u"SIMDIKIYIL");
        const int month = Count(*P.Sirket, u"SIMDIKIAY");
        std::unique_ptr<TPuantajHesap> hesap;
        if (R.Fark)
            hesap = std::make_unique<TFarkPuantajHesap>(year, month);
        else
            hesap = std::make_unique<TNormalPuantajHesap>(year, month);
        const QString SicilNo = Text(SicilAy, u"SICILNO");
        const MinimumWageExemptions exempt = ExemptionsOf(SicilAy, *P.Glob);
        const double toWholeMonth = Mas.CalismaGunu / days_;

        double sum = 0;
        if (exempt.incomeTax) {
            const double before = ZeroIfNegative(Pj.ASGKUMGV_MAT - Pj.ASGUCRGV_MAT);
            sum += std::min(hesap->AsgariUcretGVergiIndirimi(P, Pj.ASGUCRGV_MAT, before, 0, SicilNo, R.Fark),
                            TPuantajHesap::GelirVergisiHesapla(Pj.gv_mat, Pj.gv_mat_hes * toWholeMonth, *P.Gelir));
        }
        if (exempt.stampTax)
            sum += std::min(hesap->AsgariUcretDVergiIndirimi(P, Pj.ASGUCRDV_MAT, 0, SicilNo, R.Fark),
                            Pj.dv_mat_hes * toWholeMonth * Amount(*P.Glob, u"DAMGA") / 1000);
        return sum;
    }

    // The weight by which a line gets its part of the wage: its hours or, in a difference payroll, the amount owed on
    // it.
    double Weight(const Brut2NetTraR& line) const {
        if (!IsPay(line.tip) || !IsTimeMultiplier(line.carpan)) return 0;
        if (R.Fark) return line.tutar;
        return line.ssk_gun != 'H' && line.deger != 0 ? WorkingHours(Mas, line) : 0;
    }

    void ReplaceEarnings() {
        // Some lines, such as those for work underground or research, bear other deductions than an ordinary wage line.
        // With such lines, the wage is searched on the employee's own lines.
        const bool onOwnLines =
            (R.PerWageUnit || R.IsOwedWage) && std::ranges::any_of(inputs_.lines, [&](const Brut2NetTraR& line) {
                return Weight(line) > 0 && (line.Maden != 'H' || !line.ssk || !line.gv || !line.dv);
            });
        std::erase_if(inputs_.lines, [&](const Brut2NetTraR& line) {
            return line.tip == Exemption ? R.DropExemptionLines : !onOwnLines || Weight(line) <= 0;
        });
        ClearPetitionWhenAbolished(Mas, *P.Glob, R.KeepPetition);
        if (onOwnLines) {
            double sum = 0;
            for (const Brut2NetTraR& line : inputs_.lines) sum += Weight(line);
            for (const Brut2NetTraR& line : inputs_.lines) searched_.Shares.push_back(Weight(line) / sum);
            const auto first =
                std::ranges::find_if(inputs_.lines, [](const auto& line) { return line.tip != Exemption; });
            searched_.tip = first->tip;
            searched_.sira_no = first->sira_no;
            return;
        }
        if (daysOfEarlierParts_ > 0) days_ = WageDays(Pj, Mas, *P.Sirket, daysOfEarlierParts_);
        Brut2NetTraR wage;
        wage.tip = Earning;
        wage.sira_no = 1;
        // A difference payroll adds no days, or the premium ceiling would rise with them.
        if (!R.Fark) wage.deger = Mas.ucret_nevi == 'S' ? HourlyToDailyAmount(days_, Mas.GS) : days_;
        wage.nakdi = wage.ssk = wage.gv = wage.tas = wage.dv = true;
        wage.ssk_gun = 'N';
        wage.carpan = 'U';
        wage.Maden = wage.UzaktanCalisma = 'H';
        wage.kykm_adi = u"NORMAL"_s;
        inputs_.lines.insert(inputs_.lines.begin(), wage);
    }

    void ReadRates() {
        result_.Rates.WorkerSgkRate = Pj.ssk_isci_oran / 100;
        result_.Rates.WorkerTasRate = SavingsFundRate(SicilAy, P, Mas);
        result_.Rates.StampTaxRate = Mas.damga ? Amount(*P.Glob, u"DAMGA") / 1000 : 0;
    }

    double EstimateGross() {
        const bool paysCarried = IsNetAgreed(SicilAy) && !TK5510M80::DoGetParamSarkanTutarlarNeteEklenmesin(*P.KodPrm);
        const GrossEstimate::Month month{
            .Net = result_.Net,
            .Days = std::ceil(std::min(days_, 30.0)),
            .CarriedExcess = paysCarried ? TK5510M80::DoGetPrevious2MonthsTotalSarkanValue(Mas) : 0};
        const bool withoutExemptions = R.PerWageUnit && IsPartOfNetAgreedMonth(SicilAy, days_);
        return GrossEstimate(*P.Glob, *P.Gelir, Mas, month, result_.Rates).Find([&](double gross) {
            if (!searched_.Shares.empty())
                ShareOut(inputs_, searched_.Shares, gross);
            else
                inputs_.lines.front().tutar = gross;
            CalculateMonth();
            const double exempted = withoutExemptions ? ExemptedTaxes(SicilAy, *P.Glob, Pj) : 0;
            return GrossEstimate::Trial{Pj.istihkak - exempted, Pj.gv_mat_hes};
        });
    }

    const TDataSet& SicilAy;
    const PayrollParameters& P;
    const Net2BrutRequest& R;
    Brut2NetInputs inputs_;
    Brut2NetMasR& Mas = inputs_.mas;
    SearchedAmount searched_;
    puantaj_record Pj;  // first the stored month, later the month with the last gross that was tried
    double days_ = 0;
    double daysOfEarlierParts_ = 0;
    Net2BrutResult result_;
};

}  // namespace

Net2BrutResult CalculateNet2Brut(const TDataSet& SicilAy, const PayrollParameters& P, const Net2BrutRequest& Request) {
    const UnchangedPayroll unchanged({Text(SicilAy, u"SICILNO")});
    return Net2Brut(SicilAy, P, Request).Calculate();
}

FoundAmount SearchLineAmountForNet(const TDataSet& SicilAy, const PayrollParameters& P, Brut2NetInputs& Inputs,
                                   const SearchedAmount& Searched, double Amount, double Target, Net2BrutRates& Rates) {
    const UnchangedPayroll unchanged({Text(SicilAy, u"SICILNO")});
    return LineSearch(SicilAy, P, Inputs, Searched, Rates).Find(Amount, Target);
}

double MinLivingAllowanceForNet(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas,
                                double ResearchRemission) {
    if (Count(*P.Sirket, u"HESAPLANACAK") != 1) return 0;
    const int year = Count(*P.Sirket, u"SIMDIKIYIL");
    const bool since2008 = IsYearAtLeast(*P.Sirket, 2008);
    const TNormalPuantajHesap hesap(year, Count(*P.Sirket, u"SIMDIKIAY"));
    const double premiumRate = Amount(*P.Glob, u"ISCI_ANA_NOR") + Amount(*P.Glob, u"ISCI_HAS_NOR") +
                               Amount(*P.Glob, u"ISCI_MAL_NOR") + Amount(*P.Glob, u"ISCI_ISZ_NOR");
    const double share = WageDays(Pj, Mas, *P.Sirket) / Mas.CalismaGunu;
    const double limit = share * hesap.AsgariGecimIndirimUstLimit(Mas, premiumRate, *P.Gelir);

    const bool afterRemission = MirvalenFlag("GVDENTERKINDUS");
    const double tax = Pj.gv_tut - ResearchRemission - (afterRemission ? Pj.gv_terkin : 0);
    const double largest = limit - (afterRemission ? Pj.gv_terkin + ResearchRemission : 0);
    const double fromTax = limit < tax && since2008 ? largest : tax;
    const double refund = Pj.IadeTut - (since2008 ? Mas.fattut : Mas.kalanind);
    return std::min(fromTax, share * std::max(refund, 0.0));
}

double AllowanceOnTopOfNet(const TDataSet& SicilAy, const puantaj_record& Pj, const PayrollParameters& P,
                           const Brut2NetMasR& Mas, bool Fark) {
    if (Fark || !IsNetAgreed(SicilAy) || !IsYes(*P.Glob, u"C_YEDEK2")) return 0;
    if (!MirvalenFlag("AGIDENONCEARGEGVTERKINDUSULSUN")) return MinLivingAllowanceForNet(Pj, P, Mas);
    const TTerkin research = TTerkinHesaplayici(Text(SicilAy, u"SICILNO"), Text(*P.Sirket, u"ISYERI"), Pj, Mas, P,
                                                Count(*P.Sirket, u"SIMDIKIYIL"), Count(*P.Sirket, u"SIMDIKIAY"), Fark)
                                 .Kanun5746GvTerkinDegerleriniHesapla();
    return MinLivingAllowanceForNet(Pj, P, Mas, research.Tutar);
}

void ClearPetitionWhenAbolished(Brut2NetMasR& Mas, const TDataSet& Glob, bool keep) {
    if (!keep && Text(Glob, u"C_YEDEK1").trimmed() == u"E") Mas.ind_dilek = false;
}
