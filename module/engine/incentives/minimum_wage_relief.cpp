// The minimum wage's exemption from income and stamp tax, the minimum living allowance, and the tax refund for
// invoices, which was paid before there was an allowance.

#include <algorithm>
#include <array>

#include "framework/data/sql.h"
#include "module/common/months.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/engine/incentives/terkin_hesaplayici.h"

namespace {

double WorkerPremiumRate(const TDataSet& Glob) {
    return Amount(Glob, u"ISCI_ANA_NOR") + Amount(Glob, u"ISCI_HAS_NOR") + Amount(Glob, u"ISCI_MAL_NOR") +
           Amount(Glob, u"ISCI_ISZ_NOR");
}

}  // namespace

// --- Exemption of the minimum wage ---

double TPuantajHesap::AsgariUcretGVMatrahi(const TDataSet& Glob) const {
    const double wage = Amount(Glob, u"ASG_UCRET");
    return wage - OranaGoreTutarBul(wage, WorkerPremiumRate(Glob));
}

double TPuantajHesap::AsgariUcretDVMatrahi(const TDataSet& Glob) const {
    return RoundAmount(Amount(Glob, u"ASG_UCRET"));
}

// The part of the minimum wage's exemption that the month's payroll has used already. For a difference payroll this
// includes what the employee used under a later employee number, also in another company.
double TPuantajHesap::UsedMinimumWageExemption(const char* exemption, const TDataSet& Sirket, const QString& SicilNo,
                                               bool Fark) {
    const QString company = Text(Sirket, u"ISYERI");
    const double used = SumOfTotals(exemption, company, SicilNo, UsedInMonthCondition());
    if (!Fark) return used;
    // The condition on ISYERI and SICILNO drops entries that lead back to the same company and
    // number, whose amount `used` already holds. Without DISTINCT, repeated entries with the same
    // numbers would add the same payroll rows again.
    return used + RowsOf(SicilNo,
                         Sql(u"SELECT SUM(P.%1), G.ESKI_SICILNO SICILNO FROM (SELECT DISTINCT ISYERI, SICILNO, "
                             "ESKI_SICILNO FROM TBLGIRCIK WHERE ESKI_ISYERI = %2 AND ESKI_SICILNO = %3 AND "
                             "(ISYERI <> %2 OR SICILNO <> ESKI_SICILNO)) G, TBLPUAN P WHERE P.ISYERI = "
                             "G.ISYERI AND P.SICILNO = G.SICILNO AND P.YIL = %4 AND P.AY = %5 GROUP BY "
                             "G.ESKI_SICILNO",
                             Raw(QLatin1StringView(exemption)), company, SicilNo, FYil, FAy),
                         RowsOf::WithoutLines)
                      .Number();
}

double TPuantajHesap::AsgariUcretGVergiIndirimi(const PayrollParameters& P, double Matrah, double KumuleMatrah,
                                                int SimdikiAyIci, const QString& SicilNo, bool Fark) {
    if (!Fark && SimdikiAyIci == 0) return GelirVergisiHesapla(KumuleMatrah, Matrah, *P.Gelir);
    // When an earlier part of the month has used the exemption, `KumuleMatrah` already includes this month's base.
    const bool isCounted = !Fark && AsgariUcretAyiciMatrah(*P.Sirket, SimdikiAyIci, SicilNo, false);
    // Otherwise this month's base would be stacked on itself and could reach a higher bracket.
    // With a cumulative base of 34,000 that includes this month's 17,000, the tax is taken on the
    // stretch from 17,000 to 34,000, not from 34,000 to 51,000.
    const double exempt = GelirVergisiHesapla(isCounted ? KumuleMatrah - Matrah : KumuleMatrah, Matrah, *P.Gelir);
    const double used = UsedMinimumWageExemption("TASGUCRGV_IND", *P.Sirket, SicilNo, Fark);
    // `exempt` is for the whole month, so this part gets the rest: 2,550 less 1,000 used leaves
    // 1,550. If more was used, the result is 0.
    return std::max(0.0, exempt - used);
}

double TPuantajHesap::AsgariUcretDVergiIndirimi(const PayrollParameters& P, double Matrah, int SimdikiAyIci,
                                                const QString& SicilNo, bool Fark) {
    // DAMGA is a rate per thousand: 7.59 on a base of 20,000 gives 151.80.
    const double exempt = RoundAmount(Amount(*P.Glob, u"DAMGA") * Matrah / 1000);
    if (!Fark && SimdikiAyIci == 0) return exempt;
    const double used = UsedMinimumWageExemption("TASGUCRDV_IND", *P.Sirket, SicilNo, Fark);
    return std::max(0.0, exempt - used);
}

bool TPuantajHesap::AsgariUcretAyiciMatrah(const TDataSet& Sirket, int SimdikiAyIci, const QString& SicilNo,
                                           bool Damga) {
    return SimdikiAyIci != 0 && SumOfTotals(Damga ? "TASGUCRDV_MAT" : "TASGUCRGV_MAT", Text(Sirket, u"ISYERI"), SicilNo,
                                            UsedInMonthCondition()) > 0;
}

double TPuantajHesap::ToplamAsgUcrIndirimi(const TDataSet& Sirket, const QString& SicilNo) {
    return SumOfTotals("TASGUCRGV_IND", Text(Sirket, u"ISYERI"), SicilNo, UsedInYearCondition());
}

// --- Minimum living allowance ---

double TPuantajHesap::AgiOrani(bool spouse, int children, double own, const TDataSet& Glob) const {
    // F_YEDEK5 belongs to the third child and F_YEDEK4 to each one after that. With 50 for the
    // employee, 10 for the spouse, 7.5 for each of the first two children, 10 for the third and 5
    // for the fourth, the rate is 90.
    if (FYil < 2008) return 0;
    const double third = Amount(Glob, u"F_YEDEK5");
    double rate = own + (spouse ? Amount(Glob, u"F_YEDEK1") : 0);
    if (children >= 1) rate += Amount(Glob, u"F_YEDEK2");
    if (children >= 2) rate += Amount(Glob, u"F_YEDEK3");
    if (children >= 3 && third > 0) rate += third;
    // Without a rate of its own the third child counts as a further one: four children give 1
    // further child if `third` is set and 2 if it is 0.
    const int further = children - (third > 0 ? 3 : 2);
    if (further > 0) rate += further * Amount(Glob, u"F_YEDEK4");
    return std::min(rate, 100.0);
}

double TPuantajHesap::AsgariGecimIndirimOraniBul(const Brut2NetMasR& Mas, const TDataSet& Glob) const {
    return AgiOrani(Mas.AsgGecimEsDahil, Mas.AsgGecimDahilCocukSay, Mas.AsgGecimSicilOran, Glob);
}

// Both queries run on SearchQ, so the employee's values are copied before the second one replaces
// the row. The second has to select the columns that AgiOrani reads, because it is handed SearchQ
// itself. A missing row in either table gives a rate of 0.
double TPuantajHesap::AsgariGecimIndirimOraniBul(const QString& SicilNo, const TDataSet& Sirket) {
    const EmployeeMonth month = CompanyMonth{{FYil, FAy}, Text(Sirket, u"ISYERI")}.Employee(SicilNo);
    if (!SearchQ().RecSQL(Sql(u"SELECT C_YEDEK2, B_YEDEK1,GECINDORAN FROM SICILAY WHERE %1", month.Condition())))
        return 0;
    const bool spouse = Text(SearchQ(), u"C_YEDEK2") == u"E";
    const int children = Count(SearchQ(), u"B_YEDEK1");
    const double own = Amount(SearchQ(), u"GECINDORAN");
    if (!SearchQ().RecSQL(Sql(u"SELECT F_YEDEK1, F_YEDEK2, F_YEDEK3, F_YEDEK4,F_YEDEK5, ASG_UCRET FROM GLOB WHERE %1",
                              month.CompanyMonth::ConditionOfAllParts())))
        return 0;
    return AgiOrani(spouse, children, own, SearchQ());
}

// The highest possible allowance: the first-bracket tax on the year's first minimum wage.
double TPuantajHesap::AsgariGecimIndirimUstLimit(const Brut2NetMasR& Mas, double SSKOran, const TDataSet& Gelir) const {
    const double wage = Mas.YilinIlkAsgariUcreti;
    return OranaGoreTutarBul(wage - OranaGoreTutarBul(wage, SSKOran), Amount(Gelir, u"ORAN1"));
}

// The allowance to subtract from the tax of this part of the month: at most what the employee is entitled to, less what
// earlier parts of the month got. Before 2008 `entitled` already excludes those.
double TPuantajHesap::LimitAllowance(const QString& SicilNo, const PayrollParameters& P, int SimdikiAyIci,
                                     double entitled, double limit, double tax) {
    if (SimdikiAyIci == 0 || FYil < 2008) return std::min(entitled, tax);
    const double used = SumOfTotals("TVI_MAT", Text(*P.Sirket, u"ISYERI"), SicilNo, UsedInMonthCondition());
    if (used >= entitled) return 0;
    // With 80 entitled, a limit of 76.50 and 30 used, 50 is left of the entitlement. A tax of 40
    // is below that and gives 40, while a tax of 60 gives 76.50 - 30 = 46.50.
    return entitled - used > tax ? tax : std::min(entitled, limit) - used;
}

double TPuantajHesap::AsgariGecimIndirimiHesapla(const QString& SicilNo, const puantaj_record& Pj,
                                                 const PayrollParameters& P, const Brut2NetMasR& Mas,
                                                 int SimdikiAyIci) {
    const double limit = AsgariGecimIndirimUstLimit(Mas, WorkerPremiumRate(*P.Glob), *P.Gelir);
    const bool since2008 = IsYearAtLeast(*P.Sirket, 2008);
    double tax = Pj.gv_tut;
    if (MirvalenFlag("GVDENTERKINDUS")) {
        tax -= Pj.gv_terkin;
        // The limit is compared with the tax after the remission, and the remission then comes off
        // the limit too. A tax of 200, a remission of 20 and a limit of 76.50 leave 56.50.
        if (limit < tax && since2008) tax = limit - Pj.gv_terkin;
    } else if (tax > limit && since2008) {
        tax = limit;
    }
    // Since 2008 `fattut` reduces the entitlement, before the tax caps it; for earlier years
    // `kalanind` takes its place. A deduction larger than `IadeTut` leaves 0.
    const double entitled = std::max(0.0, Pj.IadeTut - (since2008 ? Mas.fattut : Mas.kalanind));
    return RoundAmount(LimitAllowance(SicilNo, P, SimdikiAyIci, entitled, limit, tax));
}

// Differs from AsgariGecimIndirimiHesapla in two ways. A setting can take this law's remission off
// the tax before the limit is checked, and since 2008 `fattut` comes off the finished allowance,
// not the entitlement. With `IadeTut` 80, a tax of 50, `fattut` 10 and no parts in the month, the
// result is 40 here and 50 there.
double TPuantajHesap::Kanun5746AsgariGecimIndirimiHesapla(const QString& SicilNo, const puantaj_record& Pj,
                                                          const PayrollParameters& P, const Brut2NetMasR& Mas,
                                                          int SimdikiAyIci, const TTerkin& Kanun5746GvTerkin) {
    const double limit = AsgariGecimIndirimUstLimit(Mas, WorkerPremiumRate(*P.Glob), *P.Gelir);
    const bool since2008 = IsYearAtLeast(*P.Sirket, 2008);
    const double remitted = MirvalenFlag("AGIDENONCEARGEGVTERKINDUSULSUN") ? Kanun5746GvTerkin.Tutar : 0;
    double tax = Pj.gv_tut - remitted;
    if (MirvalenFlag("GVDENTERKINDUS")) {
        tax -= Pj.gv_terkin;
        if (limit < tax && since2008) tax = limit - Pj.gv_terkin - remitted;
    } else if (tax > limit && since2008) {
        tax = limit;
    }
    const double entitled = std::max(0.0, Pj.IadeTut - (since2008 ? 0 : Mas.kalanind));
    const double allowance = LimitAllowance(SicilNo, P, SimdikiAyIci, entitled, limit, tax);
    return std::max(0.0, RoundAmount(allowance - (since2008 ? Mas.fattut : 0)));
}

double TNormalPuantajHesap::OrtalamaNetUcret(const QString& SicilNo, const QString& Isyeri, int AyIci,
                                             bool withAllowance, double current, int lastMonth, int year) {
    TXQuery months(nullptr);
    // The current month starts the sum and the count, so the divisor is at least 1 and an employee
    // without earlier rows gets `current` back. `lastMonth` must lie before the current month, or
    // that month would count twice.
    double sum = current;
    int count = 1;
    if (months.RecSQL(Sql(
            u"SELECT PUAN.* FROM PUAN,SICILAY WHERE  SICILAY.ISYERI=%1 AND SICILAY.SICILNO=%2 AND SICILAY.YIL=%3 AND "
            "SICILAY.AY<=%4 AND SICILAY.AYICI=%5 AND PUAN.ISYERI=SICILAY.ISYERI AND PUAN.SICILNO=SICILAY.SICILNO AND "
            "PUAN.YIL=SICILAY.YIL AND PUAN.AY=SICILAY.AY AND PUAN.AYICI=SICILAY.AYICI",
            Isyeri, SicilNo, year, lastMonth, AyIci))) {
        for (; !months.Eof(); months.Next(), ++count)
            sum += Amount(months, u"TISTIHKAK") + (withAllowance ? Amount(months, u"TVI_MAT") : 0);
    }
    return sum / count;
}

double TNormalPuantajHesap::IlaveAsgariGecimIndirimiHesapla(const QString& SicilNo, const puantaj_record& Pj,
                                                            const PayrollParameters& P, const Brut2NetMasR& Mas,
                                                            int Yil, int Ay, int AyIci, bool AsgariUcretli) {
    const TDataSet& Glob = *P.Glob;
    if (Pj.toplam_gun < 30 || Mas.AsgGecimSicilOran == 0 || Yil != Count(Glob, u"ILAVEAGIBASYIL") ||
        Ay < Count(Glob, u"ILAVEAGIBASAY"))
        return 0;
    // 'H' admits everyone, 'E' only employees on the minimum wage, and any other letter turns the
    // addition off.
    const char forWhom = Letter(Glob, u"ILAVEAGIASGUCR");
    if (forWhom != 'H' && !(forWhom == 'E' && AsgariUcretli)) return 0;

    const QString Isyeri = Text(*P.Sirket, u"ISYERI");
    const double firstRate = Amount(*P.Gelir, u"ORAN1") / 100;
    const double firstNet =
        YilinIlkNetAsgariUcretDegeri(Isyeri, WorkerPremiumRate(Glob) / 100, firstRate, Amount(Glob, u"DAMGA") / 1000);
    // Only the employee's own rate counts, without spouse and children: a wage of 2,000, an own
    // rate of 50 and a first bracket of 15 give 150.
    const double allowance = firstRate * (Mas.AsgGecimSicilOran / 100 * YilinIlkAsgariUcretDegeri(Isyeri));
    const double target = firstNet + allowance;
    const double paid = Pj.istihkak + Pj.vi_mat;
    if (target <= paid) return 0;

    // The average and the amount it is compared with must both include the allowance or both leave
    // it out, so this flag drives `thisMonth`, the query and `belowFirstNet` alike.
    const bool withAllowance = Letter(Glob, u"YILKUMGELIR") == 'H';
    const double thisMonth = withAllowance ? paid : Pj.istihkak;
    const double average =
        Ay == 1 ? thisMonth : OrtalamaNetUcret(SicilNo, Isyeri, AyIci, withAllowance, thisMonth, Ay - 1, Yil);
    const bool belowFirstNet = average < (withAllowance ? target : firstNet);
    // The average decides whether there is an addition, this month's gap how much. With a first
    // net of 1,600, an allowance of 150 and 1,550 + 150 paid, the gap is 50; without the allowance
    // in the comparison, an average of 1,580 grants it and one of 1,600 doesn't.
    const double addition = belowFirstNet ? RoundAmount(target - paid) : 0;
    // All or nothing: 50 on top of an allowance of 150 is granted at a tax of 200 and dropped at
    // 180, not cut to 30.
    return addition + Pj.vi_mat > Pj.gv_tut ? 0 : addition;
}

// --- Refund ---

double TPuantajHesap::IadeTutariHesapla(double FaturaTutari, double OzelIndirimMatrahi, double OzelIndirimGV,
                                        const PayrollParameters& P, const QString& SicilNo) {
    const QString Isyeri = Text(*P.Sirket, u"ISYERI");
    const double wage = YilinIlkAsgariUcretDegeri(Isyeri);
    // AsgariGecimIndirimOraniBul uses SearchQ as well, so it has to run before the query for
    // ORAN1, whose field is read from there. Without a GELIR row the first rate is 0.
    const double rate = AsgariGecimIndirimOraniBul(SicilNo, *P.Sirket);
    const bool found = SearchQ().RecSQL(Sql(u"SELECT ORAN1 FROM GELIR WHERE ISYERI=%1 AND YIL=%2", Isyeri, FYil));
    const double firstRate = found ? SearchQ().Field(0)->AsFloat() : 0;
    return IadeTutari(FaturaTutari, OzelIndirimMatrahi, OzelIndirimGV, P, SicilNo, wage, rate, firstRate);
}

double TPuantajHesap::IadeTutariHesapla(double FaturaTutari, double OzelIndirimMatrahi, double OzelIndirimGV,
                                        const PayrollParameters& P, const QString& SicilNo, const Brut2NetMasR& Mas) {
    if (!P.Glob->FindField(u"F_YEDEK1"))
        return IadeTutariHesapla(FaturaTutari, OzelIndirimMatrahi, OzelIndirimGV, P, SicilNo);
    return IadeTutari(FaturaTutari, OzelIndirimMatrahi, OzelIndirimGV, P, SicilNo, Mas.YilinIlkAsgariUcreti,
                      AsgariGecimIndirimOraniBul(Mas, *P.Glob), Amount(*P.Gelir, u"ORAN1"));
}

double TPuantajHesap::IadeTutari(double FaturaTutari, double OzelIndirimMatrahi, double OzelIndirimGV,
                                 const PayrollParameters& P, const QString& SicilNo, double ilkAsgariUcret,
                                 double agiOrani, double ilkDilimOrani) {
    // Since 2008 the invoices play no part. A first minimum wage of 600 at an allowance rate of 60
    // gives 360, and a first bracket of 15 makes that 54.
    if (FYil >= 2008) return RoundAmount(OranaGoreTutarBul(OranaGoreTutarBul(ilkAsgariUcret, agiOrani), ilkDilimOrani));
    if (FaturaTutari <= 0 || FYil == 2005) return 0;

    if (FYil >= 2006) {
        const TDataSet& brackets = *P.Vergiiade;
        if (brackets.IsEmpty()) return 0;
        double rest = std::min(FaturaTutari, OzelIndirimMatrahi);
        double below = 0;
        double refund = 0;
        // The limits are cumulative, so a bracket takes the stretch between the previous limit and
        // its own. With 8 % up to 3,000 and 6 % up to 6,000, an amount of 4,000 refunds 240 + 60 =
        // 300. A limit that isn't set ends the table, and what lies above the last limit earns
        // nothing.
        for (int i = 1; i <= 8; ++i) {
            const double limit = Amount(brackets, u"DEGER%1"_s.arg(i));
            if (limit <= 0) break;
            const double part = std::min(rest, limit - below);
            refund += RoundAmount(OranaGoreTutarBul(part, Amount(brackets, u"ORAN%1"_s.arg(i))));
            rest -= part;
            below = limit;
        }
        return RoundAmount(refund);
    }

    // Until 2004 the refund is the tax that a deduction saves on last year's base, by the tax brackets of that year.
    const TDataSet& OzGelir = *P.Ozgelir;
    // The deduction is at most a third of the invoices: at a base of 9,000 and a rate of 30,
    // invoices of 6,000 allow 2,000, not 2,700, and the tax is computed anew on 7,000.
    const double deduction =
        std::min(OranaGoreTutarBul(OzelIndirimMatrahi, Amount(*P.Glob, u"OZELINDORAN")), FaturaTutari / 3);
    const double base = OzelIndirimMatrahi - deduction;
    const double tax = Count(OzGelir, u"YIL") == 1999 ? Vergi1999(SicilNo, OzGelir, base, OzelIndirimMatrahi)
                                                      : GelirVergisiHesapla(0, base, OzGelir);
    return RoundAmount(OzelIndirimGV - tax);
}

// In 1999 what had been earned by mid-1998 was still taxed by the brackets of 1998.
double TPuantajHesap::Vergi1999(const QString& SicilNo, const TDataSet& OzGelir, double matrah,
                                double ozelIndirimMatrahi) {
    if (ozelIndirimMatrahi == 0) return 0;
    double earlier = 0;
    double tax = 0;
    if (SearchQ().RecSQL(
            Sql(u"Select gv_mat from sicilay where isyeri=%1 and sicilno=%2 and yil=1998 and ay=7 and ayici=0",
                CurrentCompany(), SicilNo))) {
        const double base1998 = SearchQ().Field(0)->AsFloat();
        if (base1998 > 0) {
            // Applying the 1998 share of the undeducted base to `matrah` spreads the deduction
            // evenly over both periods: 400 of 1,000 is 40 %, so 360 of a `matrah` of 900 falls
            // under the old brackets.
            earlier = base1998 / ozelIndirimMatrahi * matrah;
            struct Bracket {
                double limit;
                double rate;
            };
            static constexpr std::array<Bracket, 7> brackets1998 = {
                {{750e6, 25}, {1500e6, 30}, {3000e6, 35}, {6000e6, 40}, {12000e6, 45}, {24000e6, 50}, {990e12, 55}}};
            double below = 0;
            for (const auto& [limit, rate] : brackets1998) {
                if (earlier <= below) break;
                // An earlier base of 1,000e6 puts 750e6 in the first bracket at 25 % and 250e6 in
                // the second at 30 %, which makes 262.5e6.
                tax += OranaGoreTutarBul(std::min(earlier, limit) - below, rate);
                below = limit;
            }
        }
    }
    // The rest is stacked on `earlier`, so it doesn't start again from the lowest bracket. Without
    // a base for 1998 `earlier` is 0 and the brackets of `OzGelir` apply to everything.
    return tax + GelirVergisiHesapla(earlier, matrah - earlier, OzGelir);
}
