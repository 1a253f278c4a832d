/*
 * Calculates the remissions of premium, income tax and stamp tax and the wage supports that one
 * employee gets for one month. A calculation typically checks the employee's switch for the law,
 * counts the days, shares out the base or takes the minimum wage for those days, and then
 * subtracts what earlier parts of the month were already granted. The record of the present part
 * and the stored totals of the earlier parts are therefore read together, and a result can be
 * negative when too much was granted before. The treasury's share under law 5763 links the
 * calculations: others subtract it from their amounts, while it subtracts their days and bases
 * from its own.
 */
#include "module/engine/incentives/terkin_hesaplayici.h"

#include <algorithm>
#include <cmath>

#include "framework/foundation/sql_text.h"
#include "framework/data/sql.h"
#include "framework/foundation/settings.h"
#include "module/common/company_parameters.h"
#include "module/engine/incentives/incentive_service_year.h"
#include "module/engine/incentives/treasury_points.h"
#include "module/engine/results/merged_difference.h"
#include "module/common/months.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/common/unchanged_payroll.h"

TTerkinHesaplayici::TTerkinHesaplayici(const QString& SicilNo, const QString& Isyeri, const puantaj_record& Pj,
                                       const Brut2NetMasR& Mas, const PayrollParameters& parameters, int Yil, int Ay,
                                       bool Fark)
    : sicilNo_(SicilNo),
      isyeri_(Isyeri),
      Pj(Pj),
      M(Mas),
      rows_(parameters),
      yil_(Yil),
      ay_(Ay),
      month_(FirstDayOfMonth(Yil, Ay)),
      fark_(Fark) {
    const TDateTime since = StartOfLeaveAsWorkedDays(*rows_.KodPrm);
    // The date is compared with the first day of the month, so a date within a month takes effect
    // only from the next one. With the 15th of March, leave counts as worked from April.
    fiiliIzinGun_ = IsDateSet(since) && since <= month_;
    // The comparison is strict: when both values are equal, the flag stays false and
    // Kanun5921EM2TerkinDegerleriniHesapla() grants nothing.
    k5921EM2UstLimit_ = Amount(*rows_.Sirket, u"FP_YEDEK2") < Amount(*rows_.Sirket, u"FP_YEDEK1");
}

// --- Common values ---

double TTerkinHesaplayici::Rate(const char* partyAndBranch) const {
    // The status letter selects the ending of the column name, and any letter other than E, Y or C
    // falls back to NOR. The argument must end with the underscore: "ISVR_ISZ_" with status E
    // reads ISVR_ISZ_EME.
    const char* status = M.ssk_durum == 'E' ? "EME" : M.ssk_durum == 'Y' ? "YAB" : M.ssk_durum == 'C' ? "CIR" : "NOR";
    return Amount(*rows_.Glob, QLatin1StringView(partyAndBranch) + QLatin1StringView(status));
}

double TTerkinHesaplayici::GunlukAsgariUcret() const { return DailyAmount(Amount(*rows_.Glob, u"ASG_UCRET")); }

// Unlike the day counts below, the stored bases of earlier parts are added in a difference
// payroll, too.
double TTerkinHesaplayici::MonthBase() const { return Pj.ssk_isvr_mat_hes + M.dev_normal_ima + M.dev_izin_ima; }

// The days of earlier parts of the month. A difference payroll's own days already cover the whole month, so it adds
// none.
double TTerkinHesaplayici::EarlierPartDays(double days) const { return fark_ ? 0 : days; }
double TTerkinHesaplayici::NormalGun() const { return Pj.ssk_norm_gun + EarlierPartDays(M.dev_normal_gun); }
double TTerkinHesaplayici::IzinGun() const { return Pj.ssk_izin_gun + EarlierPartDays(M.Dev_izin_gun); }
double TTerkinHesaplayici::MadenGun() const { return Pj.maden_gun + EarlierPartDays(M.dev_maden_gun); }

// Leave days count only from the month in which leave is treated as worked, and not for research
// employees. With 20 normal and 10 leave days the result is 30 or 20. Whoever divides a base by
// these days must leave the leave pay out of it in the second case.
double TTerkinHesaplayici::PrimGunu() const { return NormalGun() + (fiiliIzinGun_ && !Pj.Arge ? IzinGun() : 0); }

// A month with a base but no days at all is taken as 30 days. The test includes leave days, so a
// month of leave alone doesn't become 30: it gives what PrimGunu() gives, which may be 0.
double TTerkinHesaplayici::TerkinGunu() const {
    return NormalGun() + IzinGun() == 0 && MonthBase() > 0 ? 30 : PrimGunu();
}

// Counts leave days whether or not they are treated as worked, unlike TerkinGunu(), but has the
// same fallback to 30 days.
double TTerkinHesaplayici::NormalVeIzinGunu() const {
    const double days = NormalGun() + IzinGun();
    return days == 0 && MonthBase() > 0 ? 30 : days;
}

// The date alone isn't enough: without IsVersionAtLeast5010() the older rules apply to later
// months as well.
bool TTerkinHesaplayici::FollowsRulesSince(int year, int month) const {
    return month_ >= FirstDayOfMonth(year, month) && IsVersionAtLeast5010();
}

// The percentage points of the employer's premium that the treasury takes over.
double TTerkinHesaplayici::TreasuryPointsOfMonth() const { return TreasuryPoints({{yil_, ay_}, isyeri_}); }

// The premium on `base` that the treasury takes over. Since April 2011 it is granted beside other remissions, so these
// subtract it.
double TTerkinHesaplayici::TreasuryShare(double base) const {
    return M.K5763M24_TERKIN && FollowsRulesSince(2011, 4) ? base * TreasuryPointsOfMonth() / 100 : 0;
}

// The employer's premium on the minimum wage for `gun` days, without unemployment insurance and
// the treasury's share. Mining days bear their own rate. Example: a daily wage of 100, 30 days
// with 10 of mining, rates of 20 and 22 and unemployment of 2 give 400 + 220 - 60 = 560, before
// the treasury's share.
double TTerkinHesaplayici::AsgariUcretIsverenPrimi(double gun) const {
    const double mining = MadenGun();
    const double daily = GunlukAsgariUcret();
    return daily * (gun - mining) * Pj.ssk_isvr_oran / 100 + daily * mining * Pj.maden_oran / 100 -
           IsverenIssizlikOrani() * daily * gun / 100 - RoundAmount(TreasuryShare(daily * gun));
}

// Does the same for a given base instead of the minimum wage. With `itibari`, the normal and the
// mining premium of the whole base are weighted by days. For a base of 3000 and the rates and days
// of the example above: 540 * 20 / 30 + 600 * 10 / 30 = 560. `gun` is a divisor, so zero days
// return early.
double TTerkinHesaplayici::IsverenPrimi(double matrah, double gun) const {
    if (gun <= 0) return 0;
    const double unemployment = IsverenIssizlikOrani();
    const double normal = (Pj.ssk_isvr_oran - unemployment) * matrah / 100;
    double premium = normal;
    if (Pj.itibari) {
        const double mining = MadenGun();
        premium = normal * (gun - mining) / gun + mining * ((Pj.maden_oran - unemployment) * matrah / 100) / gun;
    }
    return premium - RoundAmount(TreasuryShare(matrah));
}

// --- Days ---

// Returns on how many days of this month a remission applies that runs for `months` months from `start`. One that
// started on the 15th has 14 days in its last month.
double TTerkinHesaplayici::DaysWithinTerm(TDateTime start, int months) const {
    // Without a start date the term can't be placed in the calendar, so a remission with a
    // duration covers the whole month.
    if (!IsDateSet(start)) return months > 0 ? std::min(30.0, TerkinGunu()) : 0;
    const TDateTime monthEnd = LastDayOfMonth(yil_, ay_);
    // Dates may carry a time of day. Comparing with the day after the month's end keeps a start in
    // the afternoon of the last day within this month.
    if (start >= monthEnd + 1) return 0;
    const DateParts from = DecodeDate(start);
    const int monthNumber = ServiceMonthsInclusive(FirstDayOfMonth(from.year, from.month), month_);
    double cap = monthNumber <= months ? 30 : monthNumber == months + 1 ? from.day - 1 : 0;
    // In the month of the start, only the days from the start to the month's end count, the first
    // one included. A start on the 15th of a month with 31 days gives 32 - 15 = 17. A start on the
    // 1st keeps the 30 from above.
    if (months > 0 && start >= month_ + 1) cap = monthEnd + 1 - std::floor(start);
    return std::min(cap, TerkinGunu());
}

// The four methods from here on differ only in the first month for which their law grants
// anything. A term that started earlier isn't extended: six months from 1 January 2011 still end
// with June, although January and February gave no days.
double TTerkinHesaplayici::Kanun6111GM10TerkinineTabiGunleriHesapla(TDateTime start, int months) const {
    return month_ < FirstDayOfMonth(2011, 3) ? 0 : DaysWithinTerm(start, months);
}
double TTerkinHesaplayici::Kanun4447GM19TerkinineTabiGunleriHesapla(TDateTime start, int months) const {
    return month_ < FirstDayOfMonth(2018, 1) ? 0 : DaysWithinTerm(start, months);
}
double TTerkinHesaplayici::Kanun4447GM26TerkinineTabiGunleriHesapla(TDateTime start, int months) const {
    return month_ < FirstDayOfMonth(2020, 8) ? 0 : DaysWithinTerm(start, months);
}
double TTerkinHesaplayici::Kanun4447GM30TerkinineTabiGunleriHesapla(TDateTime start, int months) const {
    return month_ < FirstDayOfMonth(2021, 7) ? 0 : DaysWithinTerm(start, months);
}

double TTerkinHesaplayici::Kanun5921GM9TerkinineTabiGunleriHesapla(TDateTime entry) const {
    // The entry date decides on the entitlement, not the month being calculated. An employee who
    // entered on 15 December 2010 still has up to 14 days in June 2011, the seventh month.
    if (entry < EncodeDate(2009, 7, 1) || entry > EncodeDate(2010, 12, 31)) return 0;
    return DaysWithinTerm(entry, 6);
}

// Works with the end date of the support, where DaysWithinTerm() counts months.
double TTerkinHesaplayici::WageSupportDays(TDateTime start, int months) const {
    const double days = TerkinGunu();
    const TDateTime end = IsDateSet(start) ? AddMonths(std::floor(start), months) : start;
    const bool startsThisMonth = IsInMonth(start, yil_, ay_);
    // `end` is the first day without support. Three months from 1 January end on 1 April, so April
    // gets nothing.
    if (end <= month_ || (start > month_ && !startsThisMonth)) return 0;

    double supported = days;
    const int startDay = DecodeDate(start).day;
    // Example: entry on the 5th, support from the 11th and 26 days in the month give 26 - (11 - 5)
    // = 20.
    if (startsThisMonth && startDay > 1 && startDay <= days) {
        // Days before the support began don't count. `days` contains no days before the employee's entry, so these
        // aren't subtracted again.
        const int entryDay = IsInMonth(M.BunyeGirTar, yil_, ay_) ? DecodeDate(M.BunyeGirTar).day : 0;
        if (startDay == days)
            supported = 0;
        else if (startDay >= entryDay)
            supported = days - (startDay - entryDay);
    } else if (!startsThisMonth && IsInMonth(end, yil_, ay_)) {
        supported = std::min<double>(DecodeDate(end).day, days);
    }
    return std::min(supported, 30.0);
}

double TTerkinHesaplayici::Kanun7166M8TerkinineTabiGunleriHesapla(TDateTime start, int months) const {
    return WageSupportDays(start, months);
}
double TTerkinHesaplayici::Kanun7256M28TerkinineTabiGunleriHesapla(TDateTime start, int months) const {
    return WageSupportDays(start, months);
}

// --- Law 5763 ---

double TTerkinHesaplayici::Kanun5763M20TerkiniDilimOraniniHesapla(int PersonelKacinciYil) {
    // The share falls by 20 points a year: 100 percent in the first year, 80 in the second and 20
    // in the fifth. Other years give 0, which matters because the caller also asks for the year
    // after the current one.
    return PersonelKacinciYil >= 1 && PersonelKacinciYil <= 5 ? 120 - 20 * PersonelKacinciYil : 0;
}

// When a service year ends within the month, the days are split: Gun belongs to `serviceYear` and
// Gun2 to the next year, each with its own percentage. With 10 days in the first year and 20 in
// the second, the remission is all of the premium for 10 days and 80 percent of that for 20.
TTerkin TTerkinHesaplayici::Kanun5763M20TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    double days = PrimGunu();
    if (!M.K5763M20_TERKIN || days <= 0) return terkin;
    // The base must cover the same days as PrimGunu(), because it is divided by them below. Pay
    // for leave is therefore taken out when leave days aren't counted.
    const double base = fiiliIzinGun_ ? MonthBase() : Pj.ssk_isvr_mat_hes + M.dev_normal_ima - Pj.ssk_isci_izin_hes;
    const TDateTime start = GetSetting_K5763M20GIRISTARKONTROL() ? M.giristar : M.BunyeGirTar;
    const int serviceYear =
        GetIncentiveServiceYear(isyeri_, sicilNo_, days, start, terkin.Gun, terkin.Gun2, base, yil_, ay_);

    terkin.Tutar = Kanun5763M20TerkiniDilimOraniniHesapla(serviceYear) * AsgariUcretIsverenPrimi(terkin.Gun) / 100;
    if (terkin.Gun > 0) terkin.Matrah = terkin.Gun * base / days;
    if (terkin.Gun2 > 0) {
        terkin.Matrah2 = terkin.Gun2 * base / days;
        terkin.Tutar +=
            Kanun5763M20TerkiniDilimOraniniHesapla(serviceYear + 1) * AsgariUcretIsverenPrimi(terkin.Gun2) / 100;
    }
    terkin.Tutar -= M.K5763M20_TERKIN_TUTAR;
    return terkin;
}

double TTerkinHesaplayici::Kanun5763M24TerkinineTabiGunleriHesapla() const {
    const double days = TerkinGunu();
    // For research employees the mining fields hold the research days and amounts, as
    // Kanun5746SskTerkinDegerleriniHesapla() reads them. These days are remitted under law 5746.
    if (Pj.Arge) return days - MadenGun();
    if (FollowsRulesSince(2011, 4)) return days;
    // Before April 2011 the treasury's share was not granted for days on which another remission applied.
    if (M.K6111GM10_TERKIN)
        return days - Kanun6111GM10TerkinineTabiGunleriHesapla(M.K6111_GM10_TERKIN_TARIH, M.K6111_GM10_TERKIN_SURE);
    if (M.K5921GM9_TERKIN) return days - Kanun5921GM9TerkinineTabiGunleriHesapla(M.BunyeGirTar);
    if (M.K5921EM2_TERKIN) return days - Kanun5921EM2TerkinineTabiGunleriHesapla();
    if (M.K5763M20_TERKIN) {
        const TTerkin newHire = Kanun5763M20TerkinDegerleriniHesapla();
        return days - newHire.Gun - newHire.Gun2;
    }
    return days;
}

TTerkin TTerkinHesaplayici::Kanun5763M24TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K5763M24_TERKIN) return terkin;
    terkin.Gun = Kanun5763M24TerkinineTabiGunleriHesapla();

    // Base and wage are built in steps: normal pay without leave is shared by days, and leave is
    // then added back whole. Example: a base of 3000 with 600 for leave and 20 of 30 days gives
    // 2400 * 20 / 30 + 600 = 2200.
    terkin.Matrah = Pj.ssk_isvr_mat_hes + M.dev_normal_ima;
    terkin.Ucret = Pj.ssk_isvr_ucret_hes + M.DEV_SSK_ISVR_UCRET;
    if (Pj.Arge) {
        // From June 2011 on, the research base stays in here, so that the amount covers it. It is
        // subtracted only from the declared base, through `declaredElsewhere`.
        if (!FollowsRulesSince(2011, 6)) {
            terkin.Matrah -= Pj.maden_isvr_hes + M.DEV_MADEN_IMA;
            terkin.Ucret -= Pj.maden_isvr_hes + M.DEV_MADEN_IMA;
        }
        if (!Pj.IsFullTimeArge) {
            terkin.Matrah -= Pj.ssk_isci_izin_hes;
            terkin.Ucret -= Pj.ssk_isvr_izin_hes;
        }
    } else {
        terkin.Matrah -= Pj.ssk_isci_izin_hes;
        terkin.Ucret -= Pj.ssk_isvr_izin_hes;
        // Both figures stay unshared when there are no days to divide by.
        if (const double days = TerkinGunu(); days > 0) {
            terkin.Matrah *= terkin.Gun / days;
            terkin.Ucret *= terkin.Gun / days;
        }
    }
    terkin.Matrah += M.dev_izin_ima;
    if (!Pj.IsFullTimeArge) {
        terkin.Matrah += Pj.ssk_isci_izin_hes;
        terkin.Ucret += Pj.ssk_isvr_izin_hes + M.dev_izin_ima;
    }
    // Rounded to cents, because the other laws subtract it rounded; otherwise payslips and books would differ by a
    // cent.
    terkin.Tutar = RoundAmount(TreasuryPointsOfMonth() / 100 * terkin.Matrah);

    // Days and base that are declared under another law are subtracted here. The amount isn't reduced by them.
    const auto declaredElsewhere = [&]() -> TTerkin {
        // The first law that applies is used, so the order of these tests matters. The called
        // methods get the treasury's share from TreasuryShare() and don't call this method. They
        // must not start to, or the calls would never end.
        if (Pj.Arge) return FollowsRulesSince(2011, 6) ? Kanun5746SskTerkinDegerleriniHesapla() : TTerkin();
        if (!FollowsRulesSince(2011, 4)) return {};
        if (M.K5763M20_TERKIN) return Kanun5763M20TerkinDegerleriniHesapla();
        if (M.K6111GM10_TERKIN) return Kanun6111GM10TerkinDegerleriniHesapla();
        if (M.K5921GM9_TERKIN) return Kanun5921GM9TerkinDegerleriniHesapla();
        if (M.K5921EM2_TERKIN) return Kanun5921EM2TerkinDegerleriniHesapla();
        return {};
    };
    const TTerkin other = declaredElsewhere();
    terkin.Gun -= other.Gun + other.Gun2;
    terkin.Matrah -= other.Matrah + other.Matrah2;
    // The base above includes the pay for leave, but TerkinGunu() left the leave days out, so they
    // are added to keep days and base in step.
    if (!fiiliIzinGun_ && !Pj.IsFullTimeArge) terkin.Gun += IzinGun();
    terkin.Tutar -= M.K5763M24_TERKIN_TUTAR;
    return terkin;
}

// --- Laws 4857 and 5084 ---

TTerkin TTerkinHesaplayici::Kanun4857M30TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    // K4857M30_TERKIN is both the switch and the percentage of the premium that is remitted.
    if (M.K4857M30_TERKIN <= 0) return terkin;
    terkin.Gun = NormalGun() + IzinGun();
    terkin.Matrah = MonthBase();
    terkin.Tutar = AsgariUcretIsverenPrimi(terkin.Gun) * M.K4857M30_TERKIN / 100 - M.K4857_M30_TERKIN_TUTAR;
    return terkin;
}

// The first-bracket income tax on a minimum wage (`base`), after the worker's premium is subtracted.
double TTerkinHesaplayici::MinimumWageIncomeTax(double base, double birinciDilimOrani) const {
    // Example: a base of 3000, a worker's rate of 15 and a first bracket of 15 percent give 2550 *
    // 15 / 100 = 382.50.
    return (base - base * Pj.ssk_isci_oran / 100) * birinciDilimOrani / 100;
}

// Adds the stored totals of the month's earlier parts to `ofPart`. In a difference payroll, these are the totals of the
// whole month and of its earlier differences.
double TTerkinHesaplayici::AddEarlierParts(double ofPart, QStringView total) const {
    // Without stored days there are no earlier parts to add, which saves the queries.
    if (M.dev_normal_gun + M.Dev_izin_gun == 0) return ofPart;
    const EmployeeMonth month = CompanyMonth{{yil_, ay_}, isyeri_}.Employee(sicilNo_);
    const auto sumIn = [&](QStringView table, int firstPart) {
        // `total` and `table` are put into the query as names, not as values, so callers pass
        // fixed column names.
        return RowsOf(sicilNo_,
                      Sql(u"SELECT SUM(%1), SICILNO FROM %4 WHERE %2 AND AYICI >= %3 GROUP BY SICILNO",
                          Raw(total.toString()), month.ConditionOfAllParts(), firstPart, Raw(table.toString())))
            .Number();
    };
    // An ordinary payroll skips the row with AYICI 0, while a difference payroll includes it.
    // Differences are added only when some are settled.
    return ofPart + sumIn(u"PUAN", fark_ ? 0 : 1) +
           (fark_ && SettledDifferenceCount(month) > 0 ? sumIn(u"FPUAN", 1) : 0);
}

// The minimum living allowance of the whole month, which was set against its tax.
double TTerkinHesaplayici::MonthAllowance() const { return AddEarlierParts(Pj.vi_mat, u"TVI_MAT"); }

// The income tax to remit: the tax on a minimum wage, at most the month's own tax, less the living allowance.
double TTerkinHesaplayici::RemittedMinimumWageIncomeTax(double base, double birinciDilimOrani) const {
    // All three figures are for the whole month, so callers subtract what earlier parts were
    // remitted. Example: 382.50 on the minimum wage, an own tax of 300 and an allowance of 200
    // leave 100.
    const double tax = std::min(MinimumWageIncomeTax(base, birinciDilimOrani), AddEarlierParts(Pj.gv_tut, u"TGV_TUT"));
    return RoundAmount(ZeroIfNegative(tax - MonthAllowance()));
}

TTerkin TTerkinHesaplayici::Kanun5084GvTerkinDegerleriniHesapla(double birinciDilimOrani) const {
    TTerkin terkin;
    if (M.GV_Terkin <= 0) return terkin;
    terkin.Gun = NormalVeIzinGunu();
    // GV_Terkin is a percentage, applied to the tax before the allowance is subtracted. With 80
    // percent, a tax of 500, a minimum wage tax of 382.50 and an allowance of 100, the result is
    // min(400, 306) - 100 = 206.
    double tax = AddEarlierParts(Pj.gv_tut, u"TGV_TUT") * M.GV_Terkin / 100;
    if (!RemitsTaxByLaw3218(*rows_.KodPrm))
        tax = std::min(tax,
                       MinimumWageIncomeTax(GunlukAsgariUcret() * terkin.Gun, birinciDilimOrani) * M.GV_Terkin / 100);
    // YEDEK18 holds the remission of the earlier parts. The present part has none yet, hence the
    // 0. It is subtracted after the limit at zero, so the result may be negative.
    terkin.Tutar = ZeroIfNegative(tax - MonthAllowance()) - AddEarlierParts(0, u"YEDEK18");
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun5084SskTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (M.Isvr_Terkin <= 0) return terkin;
    terkin.Gun = NormalVeIzinGunu();
    terkin.Matrah = MonthBase();
    // The premium on the actual base limits the remission of employees who earn less than the
    // minimum wage for their days.
    const double premium = (Pj.ssk_isvr_oran - IsverenIssizlikOrani()) * terkin.Matrah / 100;
    terkin.Tutar =
        std::min(premium, AsgariUcretIsverenPrimi(terkin.Gun)) * M.Isvr_Terkin / 100 - M.K5084Ssk_TERKIN_TUTAR;
    return terkin;
}

// --- Laws 5921, 6111, 6486 and 6645 ---

// Sets the remission's base and wage: the share of the month's base and wage that falls on the remission's days.
void TTerkinHesaplayici::ShareBaseByDays(TTerkin& terkin, double days) const {
    if (days <= 0) return;
    // The callers' day counts leave out leave that isn't treated as worked, so its pay must go,
    // too. Example: a base of 3300 with 300 for leave and 10 of 30 days gives 1000.
    const double leave = fiiliIzinGun_ ? 0 : Pj.ssk_isvr_izin_hes + M.dev_izin_ima;
    terkin.Matrah = (MonthBase() - leave) * terkin.Gun / days;
    terkin.Ucret = (Pj.ssk_isvr_ucret_hes + M.DEV_SSK_ISVR_UCRET - leave) * terkin.Gun / days;
}

TTerkin TTerkinHesaplayici::Kanun5921GM9TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K5921GM9_TERKIN) return terkin;
    terkin.Gun = Kanun5921GM9TerkinineTabiGunleriHesapla(M.BunyeGirTar);
    ShareBaseByDays(terkin, PrimGunu());
    // The amount depends only on the days and the minimum wage. The shared base and wage are for
    // the declaration and for law 5763, which subtracts the base.
    terkin.Tutar = AsgariUcretIsverenPrimi(terkin.Gun) - M.K5921_GM9_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun5921EM2TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K5921EM2_TERKIN || !k5921EM2UstLimit_) return terkin;
    terkin.Gun = Kanun5921EM2TerkinineTabiGunleriHesapla();
    ShareBaseByDays(terkin, PrimGunu());
    terkin.Tutar = AsgariUcretIsverenPrimi(terkin.Gun) - M.K5921_EM2_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun6111GM10TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K6111GM10_TERKIN) return terkin;
    const double days = TerkinGunu();
    terkin.Gun = Kanun6111GM10TerkinineTabiGunleriHesapla(M.K6111_GM10_TERKIN_TARIH, M.K6111_GM10_TERKIN_SURE);
    ShareBaseByDays(terkin, days);
    // Here the premium is on the actual pay, not on the minimum wage. The base is already shared
    // by days, so the month's days are passed: they only weight mining against normal days, and
    // MadenGun() is also for the whole month.
    terkin.Tutar = IsverenPrimi(terkin.Matrah, days) - M.K6111_GM10_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun6486TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K6486_TERKIN) return terkin;
    terkin.Gun = PrimGunu();
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    // The remission is a fixed 6 percent of the minimum wage: 180 for 30 days at 100.
    terkin.Tutar = 0.06 * terkin.Matrah - M.K6486_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun6645Madde28SSKTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K6645_TERKIN) return terkin;
    terkin.Gun = PrimGunu();
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    terkin.Tutar = IsverenPrimi(terkin.Matrah, terkin.Gun) - M.K6645_TERKIN_TUTAR;
    return terkin;
}

// --- Decree 687 ---

TTerkin TTerkinHesaplayici::KHK687SSKTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.KHK687_SGK_TERKIN) return terkin;
    terkin.Gun = PrimGunu();
    // KHK687TERKIN is an amount per day, so Matrah is the remission itself here and not a base.
    terkin.Matrah = RoundAmount(Amount(*rows_.KodPrm, u"KHK687TERKIN") * terkin.Gun);
    terkin.Tutar = terkin.Matrah - M.KHK687_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::KHK687GVTerkinDegerleriniHesapla(double birinciDilimOrani) const {
    TTerkin terkin;
    if (!M.KHK687_gv_TERKIN) return terkin;
    terkin.Gun = PrimGunu();
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    terkin.Tutar = RemittedMinimumWageIncomeTax(terkin.Matrah, birinciDilimOrani) - M.KHK687_GV_TERKIN_TUTAR;
    return terkin;
}

double TTerkinHesaplayici::RemittedMinimumWageStampTax(double base, double remittedBefore) const {
    // DAMGA is a rate per thousand. What was remitted before is subtracted inside the minimum,
    // because `dv_tut` is the tax of this part alone. Callers must not subtract it again. Example:
    // 7.5 on 3000 is 22.50, less 10 from before leaves 12.50, at most `dv_tut`.
    return std::min(RoundAmount(Amount(*rows_.Glob, u"DAMGA") * base / 1000) - remittedBefore, Pj.dv_tut);
}

TTerkin TTerkinHesaplayici::KHK687DVTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.KHK687_dv_TERKIN) return terkin;
    terkin.Gun = PrimGunu();
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    terkin.Tutar = RemittedMinimumWageStampTax(terkin.Matrah, M.KHK687_DV_TERKIN_TUTAR);
    return terkin;
}

// --- Law 4447 ---

struct TTerkinHesaplayici::IncentiveRates {
    double unemployment;  // worker's and employer's part, as a factor
    double premium;       // both parties' premium without unemployment, as a factor
    double mining;        // the company's own invalidity rate less the general one, as a factor
    double all;           // premium with unemployment, as a factor
};

// The tables hold percentages and the result holds factors, so callers don't divide by 100 again.
// With rates of 15 and 22.5 that include unemployment of 1 and 2, `all` is 0.375, `unemployment`
// 0.03 and `premium` 0.345.
TTerkinHesaplayici::IncentiveRates TTerkinHesaplayici::ReadIncentiveRates() const {
    const TDataSet& glob = *rows_.Glob;
    const double unemployment = Amount(glob, u"ISCI_ISZ_NOR") + Amount(glob, u"ISVR_ISZ_NOR");
    const double all = Pj.ssk_isci_oran + Pj.ssk_isvr_oran;
    // MALULORAN is 0 when the company has no invalidity rate of its own.
    const double ownInvalidity = Amount(*rows_.Sirket, u"MALULORAN");
    const double mining = ownInvalidity == 0 ? 0 : ownInvalidity - Amount(glob, u"ISVR_MAL_NOR");
    return {unemployment / 100, (all - unemployment) / 100, mining / 100, all / 100};
}

// In a mine, days worked underground are counted first and bear the company's own invalidity rate.
double TTerkinHesaplayici::PremiumOfMinimumWage(const IncentiveRates& rate, double days) const {
    const double daily = GunlukAsgariUcret();
    if (!Pj.itibari) return RoundAmount(daily * days * rate.premium);
    // Limiting the underground days to `days` keeps the remaining days from becoming negative.
    // Example: a daily wage of 100, 30 days with 20 underground and factors of 0.345 and 0.02 give
    // 730 + 345 = 1075.
    const double actualDays = std::min(Pj.fiili_gun, days);
    return RoundAmount(daily * actualDays * (rate.premium + rate.mining)) +
           RoundAmount(daily * (days - actualDays) * rate.premium);
}

// Sets the remission to the smaller of two amounts: that on the employee's own pay, and that on the minimum wage.
void TTerkinHesaplayici::ChooseSmallerAmount(TTerkin& terkin) {
    // Under law 4447, Matrah and Matrah2 hold premiums, not bases. The sums with unemployment are
    // compared, so both parts come from the same side. 690 + 60 against 1035 + 90 keeps 690 and
    // 60. When the sums are equal, the minimum wage's amounts are taken.
    if (terkin.Matrah2 + terkin.Issizlik2 > terkin.Matrah + terkin.Issizlik) {
        terkin.Tutar = terkin.Matrah;
    } else {
        terkin.Tutar = terkin.Matrah2;
        terkin.Issizlik = terkin.Issizlik2;
    }
}

TTerkin TTerkinHesaplayici::Kanun4447GM19SSKTerkinDegerleriniHesapla(const QString& SicilKanun) const {
    TTerkin terkin;
    if (!M.K4447GM19_TERKIN) return terkin;
    terkin.Gun = Kanun4447GM19TerkinineTabiGunleriHesapla(M.K4447_GM19_TERKIN_TARIH, M.K4447_GM19_TERKIN_SURE);
    const IncentiveRates rate = ReadIncentiveRates();
    // This law code changes the upper limit below: the other codes are limited to the premium on
    // the minimum wage.
    const bool industry = SicilKanun == u"17103";
    const double actualDays = std::min(Pj.fiili_gun, terkin.Gun);
    const double daily = GunlukAsgariUcret();

    const double base = fiiliIzinGun_ ? MonthBase() : Pj.ssk_isvr_mat_hes + M.dev_normal_ima - Pj.ssk_isvr_izin_hes;
    // When the remission covers only some days of the month, only their part of the base counts.
    const double days = TerkinGunu();
    const double supported = days > terkin.Gun ? base * terkin.Gun / days : base;
    terkin.Issizlik = RoundAmount(rate.unemployment * supported);
    if (fiiliIzinGun_ && industry && Pj.itibari) {
        const double dailyBase = Pj.isci_gun == 0 ? 0 : base / Pj.isci_gun;
        terkin.Matrah = RoundAmount((rate.premium + rate.mining) * dailyBase * actualDays) +
                        RoundAmount(rate.premium * (terkin.Gun - actualDays) * dailyBase);
    } else {
        terkin.Matrah = RoundAmount(rate.premium * supported);
    }

    if (!industry) {
        terkin.Matrah2 = PremiumOfMinimumWage(rate, terkin.Gun);
        terkin.Issizlik2 = RoundAmount(daily * terkin.Gun * rate.unemployment);
    } else if (terkin.Gun > 0) {
        const double withMining = rate.all + rate.mining;
        // The limit for this code is a total premium equal to the minimum wage itself, so the wage
        // is divided by the full rate to find the base that yields it. Example: 3000 / 0.375 =
        // 8000, of which 0.345 is 2760 and 0.03 is 240, together 3000. Underground days do the
        // same with their higher rate.
        const double normal = rate.all == 0 ? 0 : daily * (terkin.Gun - actualDays) / rate.all;
        const double mining = withMining == 0 ? 0 : daily * actualDays / withMining;
        terkin.Matrah2 = RoundAmount(normal * (rate.all - rate.unemployment)) +
                         RoundAmount(mining * (withMining - rate.unemployment));
        terkin.Issizlik2 = RoundAmount(normal * rate.unemployment) + RoundAmount(mining * rate.unemployment);
    }
    ChooseSmallerAmount(terkin);
    // Subtracted only after the choice, because both sides of the comparison are for all the
    // remission's days in the month.
    terkin.Tutar -= M.K4447_GM19_TERKIN_TUTAR;
    terkin.Issizlik -= M.K4447_GM19_TERKIN_ISZ_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun4447GM19GVTerkinDegerleriniHesapla(double birinciDilimOrani) const {
    TTerkin terkin;
    if (!M.K4447GM19_TERKIN) return terkin;
    // The same days as for the premium, so that premium, income tax and stamp tax are remitted for
    // one period.
    terkin.Gun = Kanun4447GM19TerkinineTabiGunleriHesapla(M.K4447_GM19_TERKIN_TARIH, M.K4447_GM19_TERKIN_SURE);
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    terkin.Tutar = RemittedMinimumWageIncomeTax(terkin.Matrah, birinciDilimOrani) - M.K4447_GM19_GV_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun4447GM19DVTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K4447GM19_TERKIN) return terkin;
    terkin.Gun = Kanun4447GM19TerkinineTabiGunleriHesapla(M.K4447_GM19_TERKIN_TARIH, M.K4447_GM19_TERKIN_SURE);
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    terkin.Tutar = RemittedMinimumWageStampTax(terkin.Matrah, M.K4447_GM19_DV_TERKIN_TUTAR);
    return terkin;
}

// The amounts are calculated for `terkinGun`, the days stored in the employee month, not for the days since the start
// date. A difference payroll adds no days, so it gets no remission.
TTerkin TTerkinHesaplayici::Kanun4447GM26TerkinDegerleriniHesapla(double terkinGun) const {
    TTerkin terkin;
    if (!M.K4447GM26_TERKIN || fark_) return terkin;
    const double days = Kanun4447GM26TerkinineTabiGunleriHesapla(M.K4447_GM26_TERKIN_TARIH, M.K4447_GM26_TERKIN_SURE);
    // The days since the start date only decide whether there is a remission and are reported in
    // Gun. The amounts below follow `terkinGun`.
    if (days <= 0) return terkin;
    terkin.Gun = days;
    const IncentiveRates rate = ReadIncentiveRates();
    const double base = Pj.ssk_isvr_mat_hes + M.dev_normal_ima;
    // The daily base comes from the days that the worker's record holds, or from `terkinGun` when
    // it holds none. A base of 3000 over 30 days with a `terkinGun` of 10 counts as 1000.
    const double baseDays = Pj.isci_gun > 0 ? Pj.isci_gun : terkinGun;
    const double dailyBase = baseDays > 0 ? base / baseDays : 0;
    const double daily = GunlukAsgariUcret();
    terkin.Matrah = RoundAmount(rate.premium * terkinGun * dailyBase);
    terkin.Issizlik = RoundAmount(rate.unemployment * terkinGun * dailyBase);
    terkin.Matrah2 = RoundAmount(daily * terkinGun * rate.premium);
    terkin.Issizlik2 = RoundAmount(daily * terkinGun * rate.unemployment);
    ChooseSmallerAmount(terkin);
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun4447GM30TerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K4447M30_TERKIN) return terkin;
    const double days = Kanun4447GM30TerkinineTabiGunleriHesapla(M.K4447_M30_TERKIN_TARIH, M.K4447_M30_TERKIN_SURE);
    // Returning before the stored amounts are subtracted keeps a month outside the term from
    // getting a negative remission.
    if (days <= 0) return terkin;
    terkin.Gun = days;
    const IncentiveRates rate = ReadIncentiveRates();
    // This law takes the premium on the minimum wage directly and doesn't compare it with that on
    // the employee's own pay.
    terkin.Tutar = PremiumOfMinimumWage(rate, days);
    terkin.Issizlik = RoundAmount(GunlukAsgariUcret() * days * rate.unemployment);
    terkin.Tutar -= M.K4447_M30_TERKIN_TUTAR;
    terkin.Issizlik -= M.K4447_M30_ISZTER_TUTAR;
    return terkin;
}

// --- Wage support and law 6322 ---

TTerkin TTerkinHesaplayici::Kanun7166M8UcretTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K7166M8_TERKIN) return terkin;
    terkin.Gun = WageSupportDays(M.K7166_M8_TERKIN_TARIH, M.K7166_M8_TERKIN_SURE);
    terkin.Matrah = RoundAmount(Amount(*rows_.Sirket, u"K7166M8GUNTUTAR") * terkin.Gun);
    // Adding the earlier support here and subtracting it below limits this part's support to its
    // own net pay. Example: 3000 for the days, a net pay of 2500 and 400 from before give
    // min(3000, 2900) - 400 = 2500.
    terkin.Matrah2 = RoundAmount(Pj.net_ucret) + M.K7166_M8_TERKIN_TUTAR;
    terkin.Tutar = std::min(terkin.Matrah, terkin.Matrah2) - M.K7166_M8_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun7256M28UcretTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K7256M28_TERKIN) return terkin;
    const double daily = Amount(*rows_.Sirket, u"K7256M28GUNTUTAR");
    terkin.Gun = WageSupportDays(M.K7256_M28_TERKIN_TARIH, M.K7256_M28_TERKIN_SURE);
    terkin.Matrah = RoundAmount(daily * terkin.Gun);
    terkin.Matrah2 = RoundAmount(daily * 30);
    terkin.Tutar = std::min(terkin.Matrah, terkin.Matrah2) - M.K7256_M28_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun6322IsverenTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K6322_TERKIN_ISVEREN) return terkin;
    terkin.Gun = PrimGunu();
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    const TDataSet& glob = *rows_.Glob;
    // The treasury's points are taken off the rate instead of the amount. Branches of 20.5 percent
    // in total and 5 points leave 15.5 percent, or 465 on 3000.
    const double rate = Amount(glob, u"ISVR_ANA_NOR") + Amount(glob, u"ISVR_HAS_NOR") + Amount(glob, u"ISVR_MAL_NOR") +
                        Amount(*rows_.Sirket, u"TEH_ORANI") - (M.K5763M24_TERKIN ? TreasuryPointsOfMonth() : 0);
    terkin.Tutar = terkin.Matrah * rate / 100 - M.K6322_TERKIN_ISVEREN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun6322IsciTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!M.K6322_TERKIN_ISCI) return terkin;
    terkin.Gun = PrimGunu();
    terkin.Matrah = GunlukAsgariUcret() * terkin.Gun;
    const TDataSet& glob = *rows_.Glob;
    // The treasury takes over only points of the employer's premium, so the worker's rate isn't
    // reduced by them.
    const double rate = Amount(glob, u"ISCI_ANA_NOR") + Amount(glob, u"ISCI_HAS_NOR") + Amount(glob, u"ISCI_MAL_NOR");
    terkin.Tutar = rate / 100 * terkin.Matrah - M.K6322_TERKIN_ISCI_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun6322GVTerkinDegerleriniHesapla(double birinciDilimOrani) const {
    TTerkin terkin;
    if (!M.K6322_GV_TERKIN) return terkin;
    // The tax is on pay for leave as well, so leave days count here, while the premium parts of
    // this law use PrimGunu().
    terkin.Gun = NormalVeIzinGunu();
    terkin.Tutar =
        RemittedMinimumWageIncomeTax(GunlukAsgariUcret() * terkin.Gun, birinciDilimOrani) - M.K6322_GV_TERKIN_TUTAR;
    return terkin;
}

// --- Law 5746, research and development ---

TTerkin TTerkinHesaplayici::Kanun5746SskTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (M.ARGE_TERKIN_ORAN <= 0) return terkin;
    terkin.Matrah = Pj.maden_isvr_hes + M.DEV_MADEN_MAT;
    double days = Pj.maden_gun;
    double premium = Pj.maden_isvr + M.dev_maden_isvr;
    if (Pj.IsFullTimeArge) {
        days += Pj.ssk_izin_gun + M.Dev_izin_gun;
        // Leave in earlier parts of the month counts as research, too. What these parts stored as research already
        // isn't added again.
        if (M.dev_izin_ima > 0) {
            // Example: an earlier wage of 2000 with 1700 stored as research leaves 300. With leave
            // pay of 500, these 300 are added to the base, and 300 / 500 of the leave's premium to
            // the premium. The limits keep the share between 0 and 1.
            const double unrecorded = std::clamp(M.DEV_SSK_ISVR_UCRET - M.DEV_MADEN_MAT, 0.0, M.dev_izin_ima);
            terkin.Matrah += unrecorded;
            premium += M.dev_ssk_isvr_izin * unrecorded / M.dev_izin_ima;
        }
    }
    const double unemployment = IsverenIssizlikOrani() * terkin.Matrah / 100;
    if (!fark_) {
        terkin.Gun = days + M.dev_maden_gun;
        terkin.Tutar = premium - unemployment;
    }
    // Replaces the amount set above with one that is also reduced by the treasury's share. For a
    // difference payroll this is the only branch that sets an amount, and Gun isn't set then.
    if (Pj.Arge && FollowsRulesSince(2011, 6) && premium > 0)
        terkin.Tutar = premium - TreasuryShare(terkin.Matrah) - unemployment;
    else if (fark_)
        return {};  // a difference payroll leaves the remission as it is
    terkin.Tutar = M.ARGE_TERKIN_ORAN / 100 * terkin.Tutar - M.DEV_ARGE_TERKIN_TUTAR;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun5746GvTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!Pj.Arge || !M.YERINDE_ARGE || M.ARGE_MUAF_ORAN <= 0) return terkin;
    // The comparison also covers a month without any tax base: 0 >= 0 gives 1, so nothing is
    // divided by zero.
    const double share = Pj.arge_gv_mat_hes >= Pj.gv_mat_hes ? 1 : Pj.arge_gv_mat_hes / Pj.gv_mat_hes;
    terkin.Tutar = share * Pj.gv_tut;
    if (!MirvalenFlag("AGIDENONCEARGEGVTERKINDUSULSUN")) {
        const bool sharedAllowance = Letter(*rows_.Glob, u"ARGELIKISMIAGI") == 'E';
        // Example: a tax of 1000, a research share of 0.6 and an allowance of 200 give 600 - 120 =
        // 480 when the allowance is shared, otherwise 600 - 200 = 400. The percentage of the
        // exemption is applied afterwards.
        terkin.Tutar = terkin.Tutar > Pj.vi_mat ? terkin.Tutar - (sharedAllowance ? share : 1) * Pj.vi_mat : 0;
    }
    terkin.Tutar *= M.ARGE_MUAF_ORAN / 100;
    return terkin;
}

TTerkin TTerkinHesaplayici::Kanun5746DVTerkinDegerleriniHesapla() const {
    TTerkin terkin;
    if (!Pj.Arge || M.ARGE_DAMGAMUAF_ORAN <= 0) return terkin;
    // The same rule as for income tax, but with the stamp tax's own bases. There is no allowance
    // to subtract, and YERINDE_ARGE isn't required.
    const double share = Pj.arge_dv_mat_hes >= Pj.dv_mat_hes ? 1 : Pj.arge_dv_mat_hes / Pj.dv_mat_hes;
    terkin.Tutar = share * Pj.dv_tut * M.ARGE_DAMGAMUAF_ORAN / 100;
    return terkin;
}
