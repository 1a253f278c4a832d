/*
 * Works out amounts that a month's payroll is built from: income tax by brackets, the taxed
 * earnings, the year's running sums, monthly tax deductions, the premium ceiling, and minimum-wage
 * and mining figures. The payroll record is only read here, so the caller has to store each result
 * before calling a method that reads it; DoCalculateGVMatHes, for example, starts from
 * `gayri_safi_kazanc`. TNormalPuantajHesap and TFarkPuantajHesap differ in which rows count as
 * already used and in where the running sums start. The queries use the year, and where needed the
 * month, given to the constructor.
 */
#include "module/engine/calculation/puantaj_hesap.h"

#include <algorithm>
#include <array>

#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/incentives/arge.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/results/merged_difference.h"
#include "module/common/wage_conversion.h"

TPuantajHesap::TPuantajHesap(int Yil, int Ay) : FYil(Yil), FAy(Ay), searchQ_(std::make_unique<TXQuery>(nullptr)) {}
TPuantajHesap::~TPuantajHesap() = default;

// Adds up one column of the employee's payroll rows in the year, and the settled differences if
// there are any. The column and the condition go into the query as raw text, so they have to be
// finished SQL made by the code and not values from data.
double TPuantajHesap::SumOfTotals(const char* column, const QString& Isyeri, const QString& SicilNo,
                                  const QString& monthCondition) {
    const auto sumIn = [&](QStringView table, QStringView condition) {
        return RowsOf(SicilNo,
                      Sql(u"SELECT SUM(%1), SICILNO FROM %6 WHERE ISYERI = %2 AND SICILNO = %3 AND YIL = %4 "
                          "AND %5%7 GROUP BY SICILNO",
                          Raw(QLatin1StringView(column)), Isyeri, SicilNo, FYil, Raw(monthCondition),
                          Raw(table.toString()), Raw(condition.toString())),
                      RowsOf::WithoutLines)
            .Number();
    };
    // Counting first saves the second query when nothing has been settled.
    const bool hasSettledDifferences = GetFarkHesapEnabled() && SettledDifferenceCount({{FYil, FAy}, Isyeri}) > 0;
    return sumIn(u"PUAN", {}) + (hasSettledDifferences ? sumIn(u"FPUAN", u" AND AYICI > 0") : 0);
}

// The month's row with AYICI 0 is left out, so only the numbered parts of the month count as used.
QString TNormalPuantajHesap::UsedInMonthCondition() const { return Sql(u"AY=%1 AND AYICI > 0", FAy); }
QString TNormalPuantajHesap::UsedInYearCondition() const { return u"AY < %1"_s.arg(FAy); }
QString TFarkPuantajHesap::UsedInMonthCondition() const { return Sql(u"AY=%1", FAy); }
// Covers the calculated month alone, while the normal calculation takes the months before it.
QString TFarkPuantajHesap::UsedInYearCondition() const { return Sql(u"AY = %1", FAy); }

// --- Income tax ---

double TPuantajHesap::GelirVergisiHesapla(double GVMatrahi, double GVMatrahHesabi, const TDataSet& Gelir) {
    static constexpr std::array<QStringView, 8> limits = {u"DEGER1", u"DEGER2", u"DEGER3", u"DEGER4",
                                                          u"DEGER5", u"DEGER6", u"DEGER7", u"DEGER8"};
    static constexpr std::array<QStringView, 8> rates = {u"ORAN1", u"ORAN2", u"ORAN3", u"ORAN4",
                                                         u"ORAN5", u"ORAN6", u"ORAN7", u"ORAN8"};
    const auto limit = [&](size_t bracket) { return Amount(Gelir, limits[bracket]); };
    const auto taxed = [&](double amount, size_t bracket) {
        return OranaGoreTutarBul(amount, Amount(Gelir, rates[bracket]));
    };
    constexpr size_t last = 7;

    if (MirvalenFlag("SUDAN")) GVMatrahi = 0;  // in Sudan each month is taxed from the first bracket
    // A first limit of 0 means that there is no tax table, so no tax is calculated.
    if (limit(0) == 0) return 0;

    // Finds the bracket that the earlier months have reached. A base exactly on a limit still
    // belongs to the lower bracket, with no room left in it. The last bracket has no upper end.
    size_t bracket = 0;
    while (bracket < last && limit(bracket) < GVMatrahi) ++bracket;

    // Splits the month's base where it crosses the limit. With limits of 1000 and 5000, 800 earned
    // earlier and 500 this month, 200 is taxed at the first rate and 300 at the second.
    const double roomInBracket = limit(bracket) - GVMatrahi;
    const bool exceeds = GVMatrahHesabi > roomInBracket && bracket < last;
    // A negative base for the month gives no tax instead of a negative one.
    double tax = std::max(0.0, taxed(exceeds ? roomInBracket : GVMatrahHesabi, bracket));
    double rest = exceeds ? GVMatrahHesabi - roomInBracket : 0;
    for (++bracket; rest > 0 && bracket < last; ++bracket) {
        // A further bracket takes at most its own width, and what is left moves on to the next.
        const double part = std::min(rest, limit(bracket) - limit(bracket - 1));
        tax += taxed(part, bracket);
        rest -= part;
    }
    return tax;
}

// Gets the taxed earnings by taking the worker's premium off the taxable pay. For research
// employees only the part of the premium that falls on taxed pay may be deducted, because the rest
// belongs to exempt pay.
double TPuantajHesap::DoCalculateGayriSafiKazanc(double GVDahilToplamMatrah, double IzinGVMatrahi,
                                                 const puantaj_record& Pj, const Brut2NetMasR& Mas, double SSKTavan,
                                                 double ArgeSSKMatrahi, double IzinSSKMatrahi, double BrutArgeGVMatrahi,
                                                 double BrutGVMatrahi, double UntaxedMiningShare) {
    double earnings = GVDahilToplamMatrah;
    // With this setting the premium stays in the taxed earnings, and the corrections for research
    // and mining, which depend on the deduction, are skipped as well.
    if (!MirvalenFlag("GVDENSSKDUSME")) {
        if (Pj.Arge && !Mas.YERINDE_ARGE) {
            if (TArge::DoGetIsFullTimeArge(Pj, Mas)) earnings -= IzinGVMatrahi;
            // A research bonus isn't part of the research premium base, but the premium on it is deducted from exempt
            // pay. Any other bonus bears its own part of the premium, even above the ceiling.
            const bool hasResearchBonus = BrutArgeGVMatrahi > ArgeSSKMatrahi;
            // With a research bonus the share comes from the days if `tavdan` is set, and from the
            // income-tax bases if not. Without a bonus the premium bases give it.
            const double researchShare =
                Pj.tavdan && hasResearchBonus ? TArge::DoCalculateArgeCalismaOraniByGun(Pj, Mas)
                : hasResearchBonus ? TArge::DoCalculateArgeCalismaOrani(Mas, Pj, BrutGVMatrahi, BrutArgeGVMatrahi,
                                                                        IzinGVMatrahi, SSKTavan)
                                   : TArge::DoCalculateArgeSSKOrani(Mas, Pj, Pj.ssk_isvr_mat_hes, ArgeSSKMatrahi,
                                                                    IzinSSKMatrahi, SSKTavan);
            // A research share of 80 percent and a premium of 140 leave 28 to deduct.
            earnings -= (1 - researchShare / 100) * Pj.ssk_isci;
        } else {
            earnings -= Pj.ssk_isci;
        }
        // Adds back the premium on untaxed pay for underground work. `maden_isci` also contains premiums on bonuses and
        // overtime, which are rightly deducted from taxed pay, so the smaller amount is used.
        if (!Pj.itibari && !Pj.Arge && !Mas.YERINDE_ARGE)
            earnings += std::min(Pj.maden_isci, UntaxedMiningShare * Pj.ssk_isci);
    }
    return std::max(0.0, earnings);
}

// Returns the month's income-tax base after exemptions and deductions. The part taken off for
// `UCUS_GOR` is also passed back in UcusGVInd, which is set to 0 for other employees.
double TPuantajHesap::DoCalculateGVMatHes(const Brut2NetMasR& Mas, const puantaj_record& Pj, const TDataSet& Gelir,
                                          double UcusGorGvOran, double& UcusGVInd) {
    // This value is compared with the first bracket's limit. It remains the base only if the
    // setting is on and it exceeds that limit; otherwise the earnings less exemptions replace it.
    double base = Mas.indirim && Mas.ind_dilek ? Pj.gayri_safi_kazanc - Pj.top_gv_muaf : Pj.gv_mat_hes;
    const bool deductionsEndWithFirstBracket = MirvalenFlag("GVINDIRIMILKDILIM") && Amount(Gelir, u"DEGER1") < base;
    if (!deductionsEndWithFirstBracket) base = Pj.gayri_safi_kazanc - Pj.top_gv_muaf;
    base -= Pj.top_gv_indirim;
    // The rate is a fraction, not a percentage: 0.7 takes 700 off a base of 1000 and leaves 300.
    UcusGVInd = Mas.UCUS_GOR ? RoundAmount(base * UcusGorGvOran) : 0;
    return base - UcusGVInd;
}

// --- The year's sums ---

double TNormalPuantajHesap::KumuleGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const {
    // The normal calculation continues the sums in SicilAyOtr by adding the month's own amount.
    return Amount(SicilAyOtr, u"GV_MAT") + Pj.gv_mat_hes;
}
double TNormalPuantajHesap::KumASGUCRGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const {
    return Amount(SicilAyOtr, u"ASGKUMGV_MAT") + Pj.ASGUCRGV_MAT;
}
double TNormalPuantajHesap::KumuleGelirVergisi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const {
    return Amount(SicilAyOtr, u"GV_KUM") + Pj.gv_tut;
}

// A difference calculation prefers the sums already in the record. If gv_mat is 5000 and the month
// has 1000, the result is 6000, whatever SicilAyOtr holds. Only when the two add up to 0 does it
// start from SicilAyOtr. The two methods below follow the same rule.
double TFarkPuantajHesap::KumuleGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const {
    const double stored = Pj.gv_mat + Pj.gv_mat_hes;
    return stored != 0 ? stored : Amount(SicilAyOtr, u"GV_MAT") + Pj.gv_mat_hes;
}
double TFarkPuantajHesap::KumASGUCRGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const {
    const double stored = Pj.ASGKUMGV_MAT + Pj.ASGUCRGV_MAT;
    return stored != 0 ? stored : Amount(SicilAyOtr, u"ASGKUMGV_MAT") + Pj.ASGUCRGV_MAT;
}
double TFarkPuantajHesap::KumuleGelirVergisi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const {
    const double stored = Pj.gv_kum + Pj.gv_tut;
    return stored != 0 ? stored : Amount(SicilAyOtr, u"GV_KUM") + Pj.gv_tut;
}

// --- Monthly deductions ---

namespace {

// Whether the employee gets a tax deduction that is granted once a month, such as the one for disability. If he left
// another company in this month and that company exempted him from stamp tax (ASGDV_IND), it has also granted the
// deduction, so he doesn't get it again.
bool GetsMonthlyDeduction(const PayrollParameters& P, const Brut2NetMasR& Mas) {
    return Count(*P.Sirket, u"HESAPLANACAK") == 1 && Mas.ASGDV_IND == 0;
}

// Mining days don't count towards a deduction by days: 20 normal and 5 leave days with 10 mining
// days give 15. For `itibari` and `Arge` records nothing is subtracted.
double DeductionDays(const puantaj_record& Pj) {
    const double miningDays = Pj.itibari || Pj.Arge ? 0 : Pj.maden_gun;
    return Pj.ssk_norm_gun + Pj.ssk_izin_gun - miningDays;
}

// The share of a monthly tax deduction that the employee-month gets: by month (A) or by days (G).
double ShareOfMonth(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas,
                    double earlierDays = 0) {
    // With this setting the deduction ends once the month's base is above the first bracket's
    // limit.
    if (MirvalenFlag("GVINDIRIMILKDILIM") && Amount(*P.Gelir, u"DEGER1") < Pj.gv_mat_hes) return 0;
    switch (Mas.indirim_cinsi) {
        case 'A': return GetsMonthlyDeduction(P, Mas) ? 1 : 0;
        // A month has 30 days here, so 15 days give half of the deduction.
        case 'G': return (DeductionDays(Pj) + earlierDays) / 30;
        default: return 0;
    }
}

}  // namespace

double TNormalPuantajHesap::OzelIndirim(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas) {
    return RoundAmount(Amount(*P.Glob, u"OZEL_IND") * ShareOfMonth(Pj, P, Mas));
}

// Calculates the disability deduction of the employee and his relatives for the month so far, then
// subtracts what earlier parts of the month have used. Reads `ozel_indirim` from the record, so
// OzelIndirim's result has to be stored there first.
double TNormalPuantajHesap::SakatlikIndirimi(const puantaj_record& Pj, const PayrollParameters& P,
                                             const Brut2NetMasR& Mas, int SimdikiAyIci, const QString& SicilNo) {
    // The deduction used by earlier parts of the month is subtracted below, so their days must count here.
    const double earlierDays = Mas.dev_normal_gun + Mas.Dev_izin_gun - (Pj.itibari || Pj.Arge ? 0 : Mas.dev_maden_gun);
    // SimdikiAyIci 0 stands for a calculation without earlier parts to subtract, so their days are
    // left out as well.
    const double share = ShareOfMonth(Pj, P, Mas, SimdikiAyIci != 0 ? earlierDays : 0);
    const double specialDeduction = Amount(*P.Glob, u"OZEL_IND");
    // While the law has a special deduction, the amounts for the disability degrees are multiples of it. Without one
    // they are amounts themselves.
    const double unit = specialDeduction != 0 ? specialDeduction * share : share;
    const std::array degrees = {Amount(*P.Glob, u"SAKAT1"), Amount(*P.Glob, u"SAKAT2"), Amount(*P.Glob, u"SAKAT3")};
    const std::array relatives = {Mas.DERECE1_YAKIN_SAYISI, Mas.DERECE2_YAKIN_SAYISI, Mas.DERECE3_YAKIN_SAYISI};

    double sum = 0;
    int persons = 0;
    // Degrees run from 1 to 3. Any other value means no deduction for the employee himself, and
    // the check keeps the index inside the array.
    if (Mas.sakatlik_drc >= 1 && Mas.sakatlik_drc <= 3) {
        sum += unit * degrees[size_t(Mas.sakatlik_drc - 1)];
        ++persons;
    }
    for (size_t degree = 0; degree < degrees.size(); ++degree) {
        if (relatives[degree] <= 0) continue;
        // Each relative counts separately: two relatives of degree 2 add that degree's amount
        // twice and raise `persons` by 2.
        sum += unit * relatives[degree] * degrees[degree];
        persons += relatives[degree];
    }
    // The first person's special deduction isn't added here, so an employee with two relatives
    // gets it two more times.
    if (specialDeduction != 0 && persons > 1) sum += (persons - 1) * Pj.ozel_indirim;

    if (SimdikiAyIci != 0) {
        const QString used = Sql(u"AY=%1 AND AYICI > 0", FAy);
        // If the month so far gives 900 and earlier parts have used 500, 400 is left. If they have
        // used more than it gives now, the result is 0 and nothing is taken back.
        sum = std::max(0.0, sum - SumOfTotals("TSAK_INDIRIM", Text(*P.Sirket, u"ISYERI"), SicilNo, used));
    }
    return RoundAmount(sum);
}

double TNormalPuantajHesap::GocmenIndirimi(const puantaj_record& Pj, const PayrollParameters& P,
                                           const Brut2NetMasR& Mas) {
    if (!Mas.gocmen) return 0;
    const double deduction = Amount(*P.Glob, u"GOCMEN_IND");
    switch (Mas.indirim_cinsi) {
        case 'A': return GetsMonthlyDeduction(P, Mas) ? RoundAmount(deduction) : 0;
        // Mining days are subtracted for `itibari` and `Arge` records too, which DeductionDays
        // doesn't do.
        case 'G': return RoundAmount(deduction / 30 * (Pj.ssk_norm_gun + Pj.ssk_izin_gun - Pj.maden_gun));
        default: return 0;
    }
}

// --- Floor, ceiling and the minimum wage ---

double TPuantajHesap::DoCalculateSSKTabanValue(const TDataSet& Glob) {
    // Taking the higher amount keeps the premium floor from lying below the minimum wage.
    return std::max(Amount(Glob, u"SSK_TAB"), Amount(Glob, u"ASG_UCRET"));
}

double TPuantajHesap::DoGetCalisilanGuneGoreTabanDegeri(const puantaj_record& Pj, double SSKTaban) {
    return SSKTaban / 30 * (Pj.ssk_norm_gun + Pj.ssk_izin_gun);
}

// Returns how much premium base this part of the month may still have. The monthly ceiling is
// spread over 30 days, and the base that earlier parts have used is taken off. The cases are: days
// in this part, days only in earlier parts, and no days at all.
double TPuantajHesap::DoCalculateSSKTavanValue(const puantaj_record& Pj, const Brut2NetMasR& Mas, const TDataSet& Glob,
                                               const TDataSet& KodPrm, bool Raporlu) {
    const double monthCeiling = Amount(Glob, u"SSK_TAV");
    const double earlierDays = Mas.dev_normal_gun + Mas.Dev_izin_gun;
    const double earlierBase = Mas.dev_normal_mat + Mas.dev_izin_mat;
    const double days = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    const double left = earlierDays == 0 ? monthCeiling : std::max(0.0, monthCeiling - earlierBase);

    // The first part with days gets its days' share: 10 days of a ceiling of 30000 give 10000. An
    // earlier base without days is still subtracted, and SSKEKSI decides whether the result may
    // become negative.
    if (days > 0 && earlierDays == 0) {
        const double ceiling = left / 30 * days - earlierBase;
        return Text(KodPrm, u"SSKEKSI") == u"H" ? std::max(0.0, ceiling) : ceiling;
    }
    // The ceiling covers the days of all parts together. With 30000 a month, 10 earlier days with
    // a base of 8000 and 10 days now, it is 20000 - 8000 = 12000.
    if (days > 0) return (left + earlierBase) / 30 * (days + earlierDays) - earlierBase;
    // Only earlier parts had days, so a payment now can use just what those days left: 10 days and
    // a base of 8000 leave 2000.
    if (earlierDays > 0) return std::max(0.0, monthCeiling / 30 * earlierDays - earlierBase);

    // Without any days, the month has only an additional payment.
    const bool closesWithoutDays = Text(KodPrm, u"VESMAR") == u"E" && !Raporlu;
    if (Pj.ssk_isci_mat_hes + earlierBase > monthCeiling)
        return closesWithoutDays ? 0 : std::max(0.0, monthCeiling - earlierBase);
    const double wage = ToMonthlyWage(Mas.ucret_nevi, Mas.Ucreti, Mas.GS, Mas.CalismaGunu);
    // Keeps room for the monthly wage, although no day was worked. With a ceiling of 30000, a wage
    // of 20000 and a payment of 12000, only 10000 of the payment fits.
    if (closesWithoutDays && wage + Pj.ssk_isci_mat_hes + earlierBase > monthCeiling)
        return std::max(0.0, monthCeiling - wage - earlierBase);
    return left;
}

double TPuantajHesap::DoGetAsgariUcretGunlukDegeri(const TDataSet& Glob) {
    return DailyAmount(Amount(Glob, u"ASG_UCRET"));
}

double TPuantajHesap::DoGetAsgariUcretCalismaGunu(double Gun, double ToplamGun, double IsverenMatrahi) {
    // A base without any day comes from an additional payment, which counts as a full month of 30
    // days.
    return ToplamGun == 0 && IsverenMatrahi > 0 ? 30 : Gun;
}

double TPuantajHesap::AsgariUcretKazanci(const TDataSet& Glob, double SSKGunu) {
    return DoGetAsgariUcretGunlukDegeri(Glob) * SSKGunu;
}

namespace {

double MinimumWageDays(const puantaj_record& Pj, bool withLeave) {
    const double all = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    // The check for a month without days looks at all days, even when leave is excluded. A month
    // with leave only therefore gives 0 normal days and not 30.
    return TPuantajHesap::DoGetAsgariUcretCalismaGunu(withLeave ? all : Pj.ssk_norm_gun, all, Pj.ssk_isvr_mat_hes);
}

double MinimumWagePremium(const puantaj_record& Pj, const TDataSet& Glob, bool withLeave) {
    const double days = MinimumWageDays(Pj, withLeave);
    return TPuantajHesap::AsgariUcretIsverenPrimi(TPuantajHesap::AsgariUcretKazanci(Glob, days), days, Pj.maden_gun,
                                                  Pj.ssk_isvr_oran, Pj.maden_oran);
}

}  // namespace

double TPuantajHesap::IzinDahilAsgariUcretKazanci(const puantaj_record& Pj, const TDataSet& Glob) {
    return AsgariUcretKazanci(Glob, MinimumWageDays(Pj, true));
}
double TPuantajHesap::IzinHaricAsgariUcretKazanci(const puantaj_record& Pj, const TDataSet& Glob) {
    return AsgariUcretKazanci(Glob, MinimumWageDays(Pj, false));
}
double TPuantajHesap::IzinDahilAsgariUcretIsverenPrimi(const puantaj_record& Pj, const TDataSet& Glob) {
    return MinimumWagePremium(Pj, Glob, true);
}
double TPuantajHesap::IzinHaricAsgariUcretIsverenPrimi(const puantaj_record& Pj, const TDataSet& Glob) {
    return MinimumWagePremium(Pj, Glob, false);
}

double TPuantajHesap::AsgariUcretIsverenPrimi(double Matrah, double ToplamGun, double MadenGun, double NormalOran,
                                              double MadenOran) {
    // Guards the division below. A base of 3000 over 30 days is 100 a day, so with 10 mining days
    // 2000 is charged at the normal rate and 1000 at the mining rate.
    if (ToplamGun <= 0) return 0;
    const double daily = Matrah / ToplamGun;
    return OranaGoreTutarBul(daily * (ToplamGun - MadenGun), NormalOran) +
           OranaGoreTutarBul(daily * MadenGun, MadenOran);
}

double TPuantajHesap::YilinIlkAsgariUcretDegeri(const QString& Isyeri) {
    const QString where = Sql(u" FROM TBLGLOB WHERE ISYERI=%1 AND YIL=%2", Isyeri, FYil);
    // Both queries take the year's earliest stored month, which needn't be January. TOP belongs to
    // SQL Server's dialect, so other databases look the month up with MIN.
    const QString sql = IsSqlServer()
                            ? u"SELECT TOP(1)ASG_UCRET"_s + where + u" ORDER BY AY ASC"_s
                            : Sql(u"SELECT ASG_UCRET%1 AND AY=(SELECT MIN(AY) FROM TBLGLOB WHERE ISYERI=%2 AND YIL=%3)",
                                  Raw(where), Isyeri, FYil);
    // Gives 0 when the year has no row, and the net amount below then becomes 0 too.
    return UnchangedPayroll::Once(sql, [&] { return searchQ_->RecSQL(sql) ? searchQ_->Field(0)->AsFloat() : 0.0; });
}

double TPuantajHesap::YilinIlkNetAsgariUcretDegeri(const QString& Isyeri, double SskOran, double GvOran,
                                                   double DvOran) {
    // The rates are fractions here. The second applies to what the premium leaves, the third to
    // the gross wage: 1000 with 0.2, 0.1 and 0.01 gives 800 - 80 - 10 = 710.
    const double gross = YilinIlkAsgariUcretDegeri(Isyeri);
    const double afterPremium = gross - gross * SskOran;
    return std::max(0.0, RoundAmount(afterPremium - afterPremium * GvOran - gross * DvOran));
}

// --- Mining ---

namespace {
double MiningShare(const puantaj_record& Pj, double base) {
    // Spreads the base over the normal days only, so it must not contain leave pay. A base of 3000
    // over 30 days with 10 mining days gives 1000. Without normal days the share is 0, which
    // avoids a division by zero.
    return Pj.ssk_norm_gun == 0 ? 0 : RoundAmount(base / Pj.ssk_norm_gun * Pj.maden_gun);
}
}  // namespace

double TPuantajHesap::MadenIsverenHesabi(const puantaj_record& Pj, double IsverenNormalHesabi) {
    return MiningShare(Pj, IsverenNormalHesabi);
}
double TPuantajHesap::MadenIsciHesabi(const puantaj_record& Pj, double IsciNormalHesabi) {
    return MiningShare(Pj, IsciNormalHesabi);
}
double TPuantajHesap::MadenIsci(const puantaj_record& Pj) {
    return RoundAmount(OranaGoreTutarBul(Pj.maden_isci_hes, Pj.ssk_isci_oran));
}
// Charges both rates on the mining base and takes off the worker's part, so the employer bears the
// rounding difference. `maden_isci` has to be in the record already.
double TPuantajHesap::MadenIsveren(const puantaj_record& Pj) {
    return OranaGoreTutarBul(Pj.maden_isvr_hes, Pj.maden_oran + Pj.ssk_isci_oran) - Pj.maden_isci;
}

// Reads the value of one part of the month, AyIci, and not of the month as a whole.
QString TPuantajHesap::SicilKanun(const QString& Isyeri, const QString& SicilNo, int AyIci) {
    return RowsOf(SicilNo,
                  Sql(u"SELECT SSKKANUN, SICILNO FROM SICILAY %1 WHERE ISYERI = %2 AND YIL = %3 AND AY = %4 "
                      "AND AYICI = %5 AND SICILNO = %6",
                      Raw(GetNoLockHint()), Isyeri, FYil, FAy, AyIci, SicilNo),
                  RowsOf::WithoutLines)
        .Text();
}
