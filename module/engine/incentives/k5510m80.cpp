/*
 * Fits the wages, bonuses and allowances of a payroll month into its premium base and lets what
 * finds no room be used in the next two months. Pj holds the part of the month being calculated;
 * Mas holds totals of its earlier parts and the amounts carried in. Carried amounts are read from
 * the tables into Mas and copied to Pj. The base is then split into wage and bonus, and the bonus
 * part decides whether allowances are used or given back. The mining bases build on the same
 * split, so they need it done first.
 */
#include "module/engine/incentives/k5510m80.h"

#include <algorithm>
#include <cmath>

#include "framework/data/xquery.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/versions.h"
#include "module/common/company_parameters.h"
#include "module/engine/incentives/arge.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/puantaj_hesap.h"

// --- Start dates and settings ---

bool TK5510M80::DoGetIsVersionOK(int SimdikiYil, int SimdikiAy) {
    // The comparison is strict, so October 2008 is the first month that qualifies.
    return PeriodNumber(SimdikiYil, SimdikiAy) > PeriodNumber(2008, 9) && IsApprovedVersionAtLeast(4, 0, 13);
}

bool TK5510M80::DoGetIsVersionOK() {
    TXQuery company(nullptr);
    // Without a company row the result is false, and the year and month are not read.
    return company.RecSQL(TXQuery::SQLWithNoLock(u"SELECT * FROM PERGENEL WHERE "_s + BuildWorkplaceFilter())) &&
           DoGetIsVersionOK(Count(company, u"SIMDIKIYIL"), Count(company, u"SIMDIKIAY"));
}

bool TK5510M80::DoGetIsK5510M80After062010(int SimdikiYil, int SimdikiAy) {
    // July 2010 is the first month that qualifies.
    return PeriodNumber(SimdikiYil, SimdikiAy) > PeriodNumber(2010, 6) && IsVersionAtLeast502();
}

bool TK5510M80::DoGetEkKazanclarGuneGoreDagitilsin(const TDataSet& KodPrm) { return SharesExtraEarningsByDays(KodPrm); }
bool TK5510M80::DoGetParamSarkanTutarlarNeteEklenmesin(const TDataSet& KodPrm) {
    return GrossesUpWithoutCarriedEarnings(KodPrm);
}

double TK5510M80::DoGetNetYardimBrutTutar(double Tutar, char SarkanTipi, const TDataSet& KodPrm) {
    // Only type 'N' under this setting passes the whole amount on; any other case gives 0.
    return SarkanTipi == 'N' && DoGetParamSarkanTutarlarNeteEklenmesin(KodPrm) ? Tutar : 0;
}

// --- Amounts carried over from the two months before ---

QString TK5510M80::CarriedAmountsSql(bool fark) const {
    // Months are compared as year * 12 + month, which keeps the two-month window right across a
    // new year: January 2021 is 24253, so the window is 24251 to 24252, November and December
    // 2020.
    const int period = PeriodNumber(Yil, Ay);
    const QString table = fark ? u"FK5510M80SARKAN"_s : u"K5510M80SARKAN"_s;
    // The normal table counts what was recorded before this month. The difference table needs two
    // limits: the corrected month must lie before this one, and the payroll that recorded it must
    // not be later than the current payroll month.
    const QString recordedBefore = fark ? Sql(u"((FARKYIL * 12 + FARKAY) < %1) AND ((YIL * 12 + AY) <= %2)", period,
                                              PeriodNumber(SimdikiYil, SimdikiAy))
                                        : Sql(u"((YIL * 12 + AY) < %1)", period);
    // Several payrolls can record amounts for the same reference month. Summing them leaves at
    // most one row for each of the two months.
    return Sql(
        u"SELECT SICILNO, REFYIL, REFAY, SUM(TUTAR) TUTAR, SUM(F_YEDEK1) F_YEDEK1, SUM(F_YEDEK2) F_YEDEK2 FROM %1 "
        "WHERE ((REFYIL * 12 + REFAY) BETWEEN %2 AND %3) AND %4 AND SICILNO = %5 AND ISYERI = %6 GROUP BY SICILNO, "
        "REFYIL, REFAY",
        Raw(table), period - 2, period - 1, Raw(recordedBefore), SicilNo, Isyeri);
}

void TK5510M80::DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(Brut2NetMasR& Mas, bool Fark) const {
    // With `add` false a found row overwrites the fields, with `add` true it adds to them. A
    // reference month without a row leaves its fields in Mas as they were.
    const auto read = [&](bool fark, bool add) {
        for (const TXQuery& row : RowsOf(SicilNo, TXQuery::SQLWithNoLock(CarriedAmountsSql(fark)))) {
            const auto take = [&](double& target, QStringView column) {
                target = (add ? target : 0) + Amount(row, column);
            };
            // The distance in months between this month and the reference month chooses the
            // fields: 1 for last month, 2 for the month before it.
            switch (PeriodNumber(Yil, Ay) - PeriodNumber(Count(row, u"REFYIL"), Count(row, u"REFAY"))) {
                case 1:
                    take(Mas.K5510M80_BIRONCEKIAY_SARKAN_TUTAR, u"TUTAR");
                    take(Mas.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR, u"F_YEDEK1");
                    take(Mas.K5510M80_ARGE_BIRONCEKIAY_SARKAN_TUTAR, u"F_YEDEK2");
                    break;
                case 2:
                    take(Mas.K5510M80_IKIONCEKIAY_SARKAN_TUTAR, u"TUTAR");
                    take(Mas.K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR, u"F_YEDEK1");
                    take(Mas.K5510M80_ARGE_IKIONCEKIAY_SARKAN_TUTAR, u"F_YEDEK2");
                    break;
            }
        }
    };
    // The order matters: the first pass sets the fields from the payroll's own kind of table, and
    // the second adds the other kind. Swapping the two `add` values would discard the first result
    // wherever both tables have a row.
    read(Fark, false);
    read(!Fark, true);
}

// The net parts in DoUcretTavanFarkiniYardimTutarlarindanEksilt are calculated from these copies,
// while the used amounts come from Mas, so the copies must be made before it runs. The research
// amounts are not copied because they are read from Mas directly.
void TK5510M80::DoUpdatePJWithPrevious2MonthsSarkanAmounts(puantaj_record& Pj, const Brut2NetMasR& Mas) {
    Pj.K5510M80_BIRONCEKIAY_SARKAN_TUTAR = Mas.K5510M80_BIRONCEKIAY_SARKAN_TUTAR;
    Pj.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR = Mas.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR;
    Pj.K5510M80_IKIONCEKIAY_SARKAN_TUTAR = Mas.K5510M80_IKIONCEKIAY_SARKAN_TUTAR;
    Pj.K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR = Mas.K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR;
}

double TK5510M80::DoGetPrevious2MonthsTotalSarkanValue(const Brut2NetMasR& Mas) {
    // For each month, what earlier parts of this month have already used is subtracted, leaving
    // what can still be used. With 1000 and 400 carried in and 300 and 400 used, 700 remains.
    return (Mas.K5510M80_BIRONCEKIAY_SARKAN_TUTAR - Mas.DEV_BIRAYONCEDEN_SARF) +
           (Mas.K5510M80_IKIONCEKIAY_SARKAN_TUTAR - Mas.DEV_IKIAYONCEDEN_SARF);
}

double TK5510M80::DoGetPrevious2MonthsTotalNetSarkanValues(const Brut2NetMasR& Mas) {
    return (Mas.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR - Mas.DEV_BIRAYONCEDEN_NET_SARF) +
           (Mas.K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR - Mas.DEV_IKIAYONCEDEN_NET_SARF);
}

double TK5510M80::DoGetOncekiAyIciSarkanUcretValue(const Brut2NetMasR& Mas) {
    // Wages subject to premium in earlier parts of the month, less those that entered the
    // employer's base: the wages that found no room yet.
    return ZeroIfNegative(Mas.DEV_SSK_TABI_UCRET - Mas.DEV_SSK_ISVR_UCRET);
}

void TK5510M80::DoUpdateIsciMatHesWithOncekiAyIciSarkanYardimVeUcretDegerleri(puantaj_record& Pj,
                                                                              const Brut2NetMasR& Mas) {
    // Adds to the base in place, so a second call for the same record would count the amounts
    // twice.
    Pj.ssk_isci_mat_hes += DoGetOncekiAyIciSarkanUcretValue(Mas) + DoGetOncekiAyIciSarkanYardimValue(Mas);
}

// --- Splitting the month's bases ---

void TK5510M80::DoEkKazanclariDagit(puantaj_record& Pj, const TDataSet& KodPrm) {
    const double days = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    // Zero days would make the division below fail, so the record then stays unchanged.
    if (days == 0 || !DoGetEkKazanclarGuneGoreDagitilsin(KodPrm)) return;
    // Replaces the extra earnings booked on mining with their share by days. A mining wage of 5000
    // with 500 extra, total extra earnings of 3000 and 10 mining days out of 30 give 4500 + 1000 =
    // 5500. The 500 stays in its own field, so a second call would subtract it and add the share
    // again.
    Pj.K5510M80_MADEN_UCRET_TUTAR = (Pj.K5510M80_MADEN_UCRET_TUTAR - Pj.K5510M80_MADEN_EKKAZANC_TUTAR) +
                                    Pj.K5510M80_EKKAZANC_TUTAR / days * Pj.maden_gun;
}

namespace {

struct BaseSplit {
    double wage;
    double bonus;
};

// Splits the premium base of this part of the month into wage and bonus. Wages fill the month's base first, also those
// that didn't fit in earlier parts of the month.
BaseSplit SplitPremiumBase(double monthBase, double countedWage, double countedBonus, double shortTimeWork,
                           const puantaj_record& Pj, const Brut2NetMasR& Mas) {
    // Wages of earlier parts that were subject to premium but not counted get another chance in
    // this part.
    const double notFitted = ZeroIfNegative(Mas.DEV_SSK_TABI_UCRET - countedWage);
    const double wage = notFitted + Pj.K5510M80_UCRET_TUTAR;
    // Suppose the month's base is 10000, with 4000 wage and 1000 bonus counted so far and no wage
    // left over. A new wage of 5000 fits, giving wage 5000 and bonus 10000 - 9000 - 1000 = 0. In
    // both branches wage and bonus add up to the month's base less what was counted before.
    // Short-time work only moves an amount from bonus to wage and is not part of the test.
    if (monthBase > countedWage + wage)
        return {shortTimeWork + wage, monthBase - (shortTimeWork + wage + countedWage) - countedBonus};
    // Wages alone fill the base, so bonuses counted earlier must leave it again. In the example
    // above, a new wage of 7000 gives wage 6000 and bonus -1000. A negative bonus is what
    // DOUcretTavanFarkiniYardimTutarlarinaEkle works off.
    return {monthBase - countedWage, -countedBonus};
}

}  // namespace

void TK5510M80::DoUpdatePJWithIsverenUcretAndIkramiyeValues(puantaj_record& Pj, const Brut2NetMasR& Mas) {
    // The employer's side uses the `ima` totals and includes the short-time work difference; the
    // employee's side below uses the `mat` totals and passes 0 for it.
    const auto [wage, bonus] =
        SplitPremiumBase(Mas.dev_normal_ima + Mas.dev_izin_ima + Pj.ssk_isvr_mat_hes, Mas.DEV_SSK_ISVR_UCRET,
                         Mas.DEV_SSK_ISVR_IKRAMIYE, Pj.Kisa_Calisma_Fark, Pj, Mas);
    Pj.ssk_isvr_ucret_hes = wage;
    Pj.ssk_isvr_ikramiye_hes = bonus;
}

void TK5510M80::DoUpdatePJWithIsciUcretAndIkramiyeValues(puantaj_record& Pj, const Brut2NetMasR& Mas) {
    const auto [wage, bonus] = SplitPremiumBase(Mas.dev_normal_mat + Mas.dev_izin_mat + Pj.ssk_isci_mat_hes,
                                                Mas.DEV_SSK_ISC_UCRET, Mas.DEV_SSK_ISC_IKRAMIYE, 0, Pj, Mas);
    Pj.ssk_isci_ucret_hes = wage;
    Pj.ssk_isci_ikramiye_hes = bonus;
}

// The steps that use or give back allowances skip a field once no room or excess is left. Without
// this reset, such a field would keep the result of an earlier calculation.
void TK5510M80::DoZeroKullanilanTutarlar(puantaj_record& Pj) {
    Pj.K5510M80_KULLANILAN_TUTAR = Pj.K5510M80_KULLANILAN_NET_TUTAR = Pj.K5510M80_ARGE_KULLANILAN_TUTAR = 0;
    Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR = Pj.K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR = 0;
    Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR = Pj.K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR = 0;
    Pj.K5510M80_ARGE_BIRONCEKIAY_KULLANILAN_TUTAR = Pj.K5510M80_ARGE_IKIONCEKIAY_KULLANILAN_TUTAR = 0;
}

namespace {

// The part of the used amount that was agreed as net. Gross allowances are used up first, net ones after them.
double NetPartOfUsed(double net, double grossLeft, double used) {
    // `grossLeft` is all that remains of the allowances after use. With 1000 available, 400 of it
    // net, and 700 used, 300 remains, so 400 - 300 = 100 of the net amount was used and the other
    // 600 was gross.
    return used != 0 && net > grossLeft ? net - grossLeft : 0;
}

void FillRoomWithAllowances(puantaj_record& Pj, const Brut2NetMasR& Mas) {
    // Room is this part's bonus plus the amount by which the employer's base of earlier parts
    // exceeds the employee's. ssk_isvr_ikramiye_hes must therefore be set already. Each call of
    // `use` lowers the room for the next.
    double room =
        Mas.dev_normal_ima + Mas.dev_izin_ima + Pj.ssk_isvr_ikramiye_hes - (Mas.dev_normal_mat + Mas.dev_izin_mat);
    const auto use = [&room](double available, double availableForResearch, double& used, double& usedForResearch) {
        if (room <= 0) return;
        used = std::min(room, available);
        // Research allowances count as used first: if 700 is used and 500 is available for
        // research, the research part is 500.
        usedForResearch = std::min(used, availableForResearch);
        room -= used;
    };
    // Allowances that found no room in earlier parts of the month are used together with those of this part.
    use(Pj.K5510M80_YARDIM_TUTAR + Mas.DEV_K5510M80_SARKAN,
        Pj.K5510M80_ARGE_YARDIM_TUTAR + Mas.DEV_ARGE_K5510M80_SARKAN, Pj.K5510M80_KULLANILAN_TUTAR,
        Pj.K5510M80_ARGE_KULLANILAN_TUTAR);
    // The older month goes before the newer one, since next month it falls outside the two-month
    // window. With room for 1500, own allowances of 1000, 400 from two months ago and 600 from
    // last month, 1000, 400 and 100 are used.
    use(Mas.K5510M80_IKIONCEKIAY_SARKAN_TUTAR - Mas.DEV_IKIAYONCEDEN_SARF,
        Mas.K5510M80_ARGE_IKIONCEKIAY_SARKAN_TUTAR - Mas.DEV_ARGE_IKIAYONCEDEN_SARF,
        Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR, Pj.K5510M80_ARGE_IKIONCEKIAY_KULLANILAN_TUTAR);
    use(Mas.K5510M80_BIRONCEKIAY_SARKAN_TUTAR - Mas.DEV_BIRAYONCEDEN_SARF,
        Mas.K5510M80_ARGE_BIRONCEKIAY_SARKAN_TUTAR - Mas.DEV_ARGE_BIRAYONCEDEN_SARF,
        Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR, Pj.K5510M80_ARGE_BIRONCEKIAY_KULLANILAN_TUTAR);
}

}  // namespace

void TK5510M80::DoUcretTavanFarkiniYardimTutarlarindanEksilt(puantaj_record& Pj, const Brut2NetMasR& Mas) {
    DoZeroKullanilanTutarlar(Pj);
    FillRoomWithAllowances(Pj, Mas);
    // The net parts follow from the used amounts, so they can only be calculated after the room
    // has been filled.
    Pj.K5510M80_KULLANILAN_NET_TUTAR =
        NetPartOfUsed(Pj.K5510M80_NET_YARDIM_TUTAR + Mas.DEV_K5510M80_NET_SARKAN,
                      Pj.K5510M80_YARDIM_TUTAR + Mas.DEV_K5510M80_SARKAN - Pj.K5510M80_KULLANILAN_TUTAR,
                      Pj.K5510M80_KULLANILAN_TUTAR);
    Pj.K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR = NetPartOfUsed(
        Pj.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR - Mas.DEV_BIRAYONCEDEN_NET_SARF,
        Pj.K5510M80_BIRONCEKIAY_SARKAN_TUTAR - Mas.DEV_BIRAYONCEDEN_SARF - Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR,
        Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR);
    Pj.K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR = NetPartOfUsed(
        Pj.K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR - Mas.DEV_IKIAYONCEDEN_NET_SARF,
        Pj.K5510M80_IKIONCEKIAY_SARKAN_TUTAR - Mas.DEV_IKIAYONCEDEN_SARF - Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR,
        Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR);
}

// When the month's premium base no longer has room for allowances that its earlier parts have counted in, these are
// taken out again, the last added first.
void TK5510M80::DOUcretTavanFarkiniYardimTutarlarinaEkle(puantaj_record& Pj, const Brut2NetMasR& Mas) {
    DoZeroKullanilanTutarlar(Pj);
    // Only a negative bonus part gives an excess. With a bonus of zero or more, nothing is given
    // back and the used amounts stay 0.
    double excess = -Pj.ssk_isvr_ikramiye_hes;
    const auto giveBack = [&excess](double usedBefore, double usedForResearch, double& used, double& research) {
        if (excess <= 0) return;
        const double back = std::min(excess, usedBefore);
        // Giving back is recorded as negative use, so adding it to the earlier totals reduces
        // them. An excess of 500 with 300 used from last month and 100 from two months ago gives
        // -300, -100 and, if enough was counted, -100 for this month.
        used = -back;
        research = -std::min(usedForResearch, back);
        excess -= back;
    };
    giveBack(Mas.DEV_BIRAYONCEDEN_SARF, Mas.DEV_ARGE_BIRAYONCEDEN_SARF, Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR,
             Pj.K5510M80_ARGE_BIRONCEKIAY_KULLANILAN_TUTAR);
    giveBack(Mas.DEV_IKIAYONCEDEN_SARF, Mas.DEV_ARGE_IKIAYONCEDEN_SARF, Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR,
             Pj.K5510M80_ARGE_IKIONCEKIAY_KULLANILAN_TUTAR);
    // What this month can give back is limited by the bonus counted in earlier parts. Any excess
    // beyond that is not recorded.
    giveBack(Mas.DEV_SSK_ISVR_IKRAMIYE, Mas.DEV_ARGE_SSK_TABI_YARDIM, Pj.K5510M80_KULLANILAN_TUTAR,
             Pj.K5510M80_ARGE_KULLANILAN_TUTAR);

    const auto netBack = [](double used, double netBefore) {
        // Net amounts were used last and so are given back first, up to the net amount used
        // before. Giving back 500 when 200 net was used yields -200, and the remaining 300 is
        // gross.
        return used != 0 ? -std::min(std::fabs(used), netBefore) : 0;
    };
    // The net amount that entered the base earlier is the net allowances subject to premium less
    // the net ones still waiting for room.
    Pj.K5510M80_KULLANILAN_NET_TUTAR =
        netBack(Pj.K5510M80_KULLANILAN_TUTAR, Mas.DEV_SSK_TABI_NET_YARDIM - Mas.DEV_K5510M80_NET_SARKAN);
    Pj.K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR =
        netBack(Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR, Mas.DEV_BIRAYONCEDEN_NET_SARF);
    Pj.K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR =
        netBack(Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR, Mas.DEV_IKIAYONCEDEN_NET_SARF);
}

namespace {
// A given-back amount is negative and so enlarges what is carried: 300 with -200 used gives 500.
// In a difference payroll negative use counts as 0, so the result is 300.
double ExcessToCarry(double amount, double used, bool Fark) { return amount - (Fark ? ZeroIfNegative(used) : used); }
}  // namespace

double TK5510M80::DoGetSarkanAmount(const puantaj_record& Pj, bool Fark) {
    return ExcessToCarry(Pj.K5510M80_YARDIM_TUTAR, Pj.K5510M80_KULLANILAN_TUTAR, Fark);
}
double TK5510M80::DoGetNetSarkanAmount(const puantaj_record& Pj, bool Fark) {
    return ExcessToCarry(Pj.K5510M80_NET_YARDIM_TUTAR, Pj.K5510M80_KULLANILAN_NET_TUTAR, Fark);
}
double TK5510M80::DoGetArgeSarkanAmount(const puantaj_record& Pj, bool Fark) {
    return ExcessToCarry(Pj.K5510M80_ARGE_YARDIM_TUTAR, Pj.K5510M80_ARGE_KULLANILAN_TUTAR, Fark);
}

// --- Mining ---

namespace {

// Days and wages of the earlier parts of the month.
struct EarlierParts {
    double miningDays = 0;
    double leaveDays = 0;
    double normalDays = 0;
    double miningWage = 0;
    double wage = 0;
};

EarlierParts ReadEarlierParts(const Brut2NetMasR& Mas) {
    return {Mas.dev_maden_gun, Mas.Dev_izin_gun, Mas.dev_normal_gun, Mas.DEV_SSK_TABI_MADEN_UCRET,
            Mas.DEV_SSK_TABI_UCRET};
}

// An empty whole gives a share of 0 instead of a division by zero.
double Share(double amount, double part, double whole) { return whole == 0 ? 0 : amount * part / whole; }

double MiningWage(double amount, const puantaj_record& Pj, const EarlierParts& carried, const TDataSet& KodPrm) {
    // If all wages fit into `amount`, mining gets its share by wages; if some were cut off, or
    // extra earnings are shared by days, the days decide. An amount of 9000 with 10 of 30 days in
    // mining gives 3000. The wage share divides by the employer's wage part even when `amount` is
    // the employee's, so ssk_isvr_ucret_hes must be set first.
    if (Pj.K5510M80_UCRET_TUTAR + carried.wage <= amount && !TK5510M80::DoGetEkKazanclarGuneGoreDagitilsin(KodPrm))
        return Share(amount, Pj.K5510M80_MADEN_UCRET_TUTAR + carried.miningWage, Pj.ssk_isvr_ucret_hes + carried.wage);
    return Share(amount, Pj.maden_gun + carried.miningDays,
                 Pj.ssk_norm_gun + Pj.ssk_izin_gun + carried.normalDays + carried.leaveDays);
}

}  // namespace

double TK5510M80::DoGetMadenUcret(double UcretTutar, const puantaj_record& Pj, const TDataSet& SicilAy,
                                  const TDataSet& KodPrm, bool Fark) {
    // A difference payroll leaves out earlier parts; otherwise they are read from the stored month
    // row instead of from Mas.
    const EarlierParts carried =
        Fark ? EarlierParts()
             : EarlierParts{Amount(SicilAy, u"DEV_MADEN_GUN"), Amount(SicilAy, u"DEV_IZIN_GUN"),
                            Amount(SicilAy, u"DEV_NORMAL_GUN"), Amount(SicilAy, u"DEV_SSK_TABI_MADEN_UCRET"),
                            Amount(SicilAy, u"DEV_SSK_TABI_UCRET")};
    return MiningWage(UcretTutar, Pj, carried, KodPrm);
}

double TK5510M80::DoGetMadenUcret(double UcretTutar, const puantaj_record& Pj, const Brut2NetMasR& Mas,
                                  const TDataSet& KodPrm) {
    return MiningWage(UcretTutar, Pj, ReadEarlierParts(Mas), KodPrm);
}

double TK5510M80::DoGetMadenIkramiye(double IkramiyeTutar, const puantaj_record& Pj, const Brut2NetMasR& Mas,
                                     const TDataSet& KodPrm, double& YuvFark) {
    // Set first so that each way out leaves a defined value in the caller's variable.
    YuvFark = 0;
    if (DoGetEkKazanclarGuneGoreDagitilsin(KodPrm))
        return Share(IkramiyeTutar, Pj.maden_gun + Mas.dev_maden_gun,
                     Pj.ssk_norm_gun + Pj.ssk_izin_gun + Mas.dev_normal_gun + Mas.Dev_izin_gun);
    const double wage = Pj.K5510M80_UCRET_TUTAR + Mas.DEV_SSK_TABI_UCRET;
    if (wage == 0) return 0;
    // The limit grows with the ratio of bonus to wage. A bonus of 3000 on wages of 6000 gives 0.5
    // * 0.004 = 0.002, and with a mining wage of 2000 the result is 1000.
    YuvFark = IkramiyeTutar / wage * 0.004;
    return IkramiyeTutar / wage * (Pj.K5510M80_MADEN_UCRET_TUTAR + Mas.DEV_SSK_TABI_MADEN_UCRET);
}

namespace {

// `SSKTavan` is what earlier parts of the month left of the ceiling, so their premium bases are added again.
double CeilingOfMonth(double SSKTavan, const Brut2NetMasR& Mas) {
    return SSKTavan + Mas.dev_normal_mat + Mas.dev_izin_mat;
}

struct MiningBase {
    double recorded;  // the month's mining base so far
    double carried;   // mining base of earlier parts of the month
    double wage;      // wage part of the premium base, earlier parts included
    double bonus;     // bonus part of the premium base, earlier parts included
};

double MiningPremiumBase(const MiningBase& base, const puantaj_record& Pj, const Brut2NetMasR& Mas,
                         double BrutArgeSSKMatrahi, double IzinSSKMatrahi, double SSKTavan, const TDataSet& KodPrm,
                         bool Fark, double& YuvFark) {
    // The research path returns before YuvFark is assigned, so the caller's variable keeps its
    // value and must be initialised beforehand.
    if (Pj.Arge)
        return RoundAmount(TArge::DoCalculateArgeSSKMat(Pj, BrutArgeSSKMatrahi, IzinSSKMatrahi, SSKTavan, Mas) +
                           base.recorded);
    // Wage and bonus cover the whole month, so the mining base of earlier parts is subtracted to
    // leave this part's own.
    const double own = TK5510M80::DoGetMadenUcret(base.wage, Pj, Mas, KodPrm) + base.recorded +
                       TK5510M80::DoGetMadenIkramiye(base.bonus, Pj, Mas, KodPrm, YuvFark) - base.carried;
    const double days = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    // A difference payroll is limited by its own days and by SSKTavan as given, without adding
    // earlier parts.
    if (Fark) return RoundAmount(CeilShare(own, SSKTavan, Pj.maden_gun, days));
    // The limit applies to the month as a whole, so earlier parts are added before it and
    // subtracted after. With 2500 carried and 3500 own, 6000 is tested; if 5000 is allowed, this
    // part gets 2500.
    return RoundAmount(CeilShare(base.carried + own, CeilingOfMonth(SSKTavan, Mas), Pj.maden_gun + Mas.dev_maden_gun,
                                 days + Mas.dev_normal_gun + Mas.Dev_izin_gun) -
                       base.carried);
}

}  // namespace

double TK5510M80::DoCalculateMadenIsciHes(const puantaj_record& Pj, const Brut2NetMasR& Mas, double BrutArgeSSKMatrahi,
                                          double IzinSSKMatrahi, double SSKTavan, const TDataSet& KodPrm, bool Fark,
                                          double& YuvFark) {
    // Takes wage, bonus and mining totals from the employee's side; the employer's variant below
    // differs only in these inputs.
    const MiningBase base{Pj.maden_isci_hes, Mas.DEV_MADEN_MAT, Pj.ssk_isci_ucret_hes + Mas.DEV_SSK_ISC_UCRET,
                          TPuantajHesap::DoGetToplamIsciIkramiye(Pj, Mas)};
    return MiningPremiumBase(base, Pj, Mas, BrutArgeSSKMatrahi, IzinSSKMatrahi, SSKTavan, KodPrm, Fark, YuvFark);
}

double TK5510M80::DoCalculateMadenIsvrHes(const puantaj_record& Pj, const Brut2NetMasR& Mas, double BrutArgeSSKMatrahi,
                                          double IzinSSKMatrahi, double SSKTavan, const TDataSet& KodPrm, bool Fark,
                                          double& YuvFark) {
    const MiningBase base{Pj.maden_isvr_hes, Mas.DEV_MADEN_IMA, Pj.ssk_isvr_ucret_hes + Mas.DEV_SSK_ISVR_UCRET,
                          TPuantajHesap::DoGetToplamIsverenIkramiye(Pj, Mas)};
    return MiningPremiumBase(base, Pj, Mas, BrutArgeSSKMatrahi, IzinSSKMatrahi, SSKTavan, KodPrm, Fark, YuvFark);
}

double TK5510M80::DoCalculateAyIciDahilDigerHesTavanFazlasi(const puantaj_record& Pj, const Brut2NetMasR& Mas,
                                                            double SSKTavan, double YuvFark) {
    // In a full-time research month leave counts as research and so is not among the other days.
    // With 22 normal days, 5 leave days, 22 mining days and no earlier parts, this gives -5 and
    // the result is 0; otherwise 5 other days remain.
    const double ownDays = TArge::DoGetIsFullTimeArge(Pj, Mas) ? Pj.ssk_norm_gun - Pj.maden_gun - Pj.ssk_izin_gun
                                                               : Pj.ssk_norm_gun + Pj.ssk_izin_gun - Pj.maden_gun;
    const double carriedDays = Mas.dev_normal_gun + Mas.Dev_izin_gun;
    const double otherDays = ownDays + carriedDays - Mas.dev_maden_gun;
    if (otherDays <= 0) return 0;
    // The employer's base without its mining part, for this and the earlier parts of the month
    // together.
    const double otherBase =
        (Pj.ssk_isvr_mat_hes - Pj.maden_isvr_hes) + (Mas.dev_normal_ima + Mas.dev_izin_ima - Mas.DEV_MADEN_IMA);
    const double excess = otherBase - CeilShare(otherBase, CeilingOfMonth(SSKTavan, Mas), otherDays,
                                                Pj.ssk_norm_gun + Pj.ssk_izin_gun + carriedDays);
    // An excess that does not pass YuvFark is dropped, so tiny differences from the division by
    // wages are not reported.
    return excess > YuvFark ? RoundAmount(excess) : 0;
}

// --- The tables of carried amounts ---

QString TK5510M80::DoGetSQLInsertIntoTable() const {
    // F_YEDEK1 stores the net part and F_YEDEK2 the research part, matching the fields that
    // DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts fills from them.
    return Sql(
        u"INSERT INTO K5510M80SARKAN (ISYERI, SICILNO, YIL, AY, REFYIL, REFAY, TUTAR, F_YEDEK1, F_YEDEK2) VALUES "
        u"(%1,%2,%3,%4,%5,%6,%7,%8,%9)",
        Isyeri, SicilNo, Yil, Ay, ReferansYil, ReferansAy, Tutar, NetTutar, ArgeTutar);
}

QString TK5510M80::DoGetSQLInsertFarkSarkanIntoTable() const {
    // Here YIL and AY are the current payroll month, and FARKYIL and FARKAY the month being
    // corrected. CarriedAmountsSql filters on both pairs, so they must not be swapped.
    return Sql(
        u"INSERT INTO FK5510M80SARKAN (ISYERI, SICILNO, YIL, AY, FARKYIL, FARKAY, REFYIL, REFAY, TUTAR, F_YEDEK1, "
        u"F_YEDEK2) VALUES (%1,%2,%3,%4,%5,%6,%7,%8,%9,%10,%11);",
        Isyeri, SicilNo, SimdikiYil, SimdikiAy, Yil, Ay, ReferansYil, ReferansAy, Tutar, NetTutar, ArgeTutar);
}

QString TK5510M80::DoGetSQLDeleteFromTable() const {
    // Also removes the rows of later months. Because reading sums the rows, recording a month
    // again without deleting first would count its amounts twice.
    return Sql(u"DELETE FROM K5510M80SARKAN WHERE (YIL * 12 + AY) >= %1 AND SICILNO = %2 AND ISYERI = %3",
               PeriodNumber(Yil, Ay), SicilNo, Isyeri);
}

QString TK5510M80::DoGetSQLDeleteFarkSarkanFromTable() const {
    // Removes just the one corrected month, whichever payroll month recorded it; the variant below
    // also removes corrected months after it.
    return Sql(u"DELETE FROM FK5510M80SARKAN WHERE FARKYIL = %1 AND FARKAY = %2 AND SICILNO = %3 AND ISYERI = %4", Yil,
               Ay, SicilNo, Isyeri);
}

QString TK5510M80::DoGetSQLDeleteFarkSarkanFromTableForDevir() const {
    return Sql(u"DELETE FROM FK5510M80SARKAN WHERE (FARKYIL * 12 + FARKAY) >= %1 AND SICILNO = %2 AND ISYERI = %3",
               PeriodNumber(Yil, Ay), SicilNo, Isyeri);
}

void TK5510M80::DoInsertIntoTable() const { TXQuery(nullptr).Execute(DoGetSQLInsertIntoTable()); }
void TK5510M80::DoDeleteFromTable() const { TXQuery(nullptr).Execute(DoGetSQLDeleteFromTable()); }

// --- What payslips and reports print ---

namespace {
double ZeroUnlessPaidInParts(double value, bool Fark, const TDataSet& Sirket) {
    // Amounts within the month are shown only for a difference payroll or when the company's
    // KACAYICI is not 0.
    return Fark || Count(Sirket, u"KACAYICI") != 0 ? value : 0;
}
}  // namespace

double TK5510M80::DoGetIkiAyOnceDevredenAyIciDiger(const puantaj_record& Pj, bool Fark, const TDataSet& Sirket) {
    return ZeroUnlessPaidInParts(Pj.K5510M80_IKIONCEKIAY_SARKAN_TUTAR, Fark, Sirket);
}
double TK5510M80::DoGetIkiAyOnceDevredenDiger(const puantaj_record& Pj, double Dev) {
    // `Dev` is subtracted from the amount carried in. With 1000 carried in, `Dev` 300 and 200 used
    // now, this gives 700, the used total is 500 and the remainder is 500.
    return Pj.K5510M80_IKIONCEKIAY_SARKAN_TUTAR - Dev;
}
double TK5510M80::DoGetBirAyOnceDevredenAyIciDiger(const puantaj_record& Pj, bool Fark, const TDataSet& Sirket) {
    return ZeroUnlessPaidInParts(Pj.K5510M80_BIRONCEKIAY_SARKAN_TUTAR, Fark, Sirket);
}
double TK5510M80::DoGetBirAyOnceDevredenDiger(const puantaj_record& Pj, double Dev) {
    return Pj.K5510M80_BIRONCEKIAY_SARKAN_TUTAR - Dev;
}
double TK5510M80::DoGetIkiAyOnceSarfDiger(const puantaj_record& Pj) { return Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR; }
double TK5510M80::DoGetIkiAyOnceSarfToplam(const puantaj_record& Pj, double Dev) {
    return Dev + Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR;
}
double TK5510M80::DoGetBirAyOnceSarfDiger(const puantaj_record& Pj) { return Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR; }
double TK5510M80::DoGetBirAyOnceSarfToplam(const puantaj_record& Pj, double Dev) {
    return Dev + Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR;
}
double TK5510M80::DoGetIkiAyOnceKalanAyIciDiger(const puantaj_record& Pj, bool Fark, double Dev,
                                                const TDataSet& Sirket) {
    return ZeroUnlessPaidInParts(Pj.K5510M80_IKIONCEKIAY_SARKAN_TUTAR - Dev, Fark, Sirket);
}
double TK5510M80::DoGetIkiAyOnceKalanDiger(const puantaj_record& Pj, double Dev) {
    return Pj.K5510M80_IKIONCEKIAY_SARKAN_TUTAR - Dev - Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR;
}
double TK5510M80::DoGetIkiAyOnceKalanToplam(const puantaj_record& Pj, double Dev) {
    // The total equals the other remainder, since `Dev` is already subtracted there.
    return DoGetIkiAyOnceKalanDiger(Pj, Dev);
}
double TK5510M80::DoGetBirAyOnceKalanAyIciDiger(const puantaj_record& Pj, bool Fark, double Dev,
                                                const TDataSet& Sirket) {
    return ZeroUnlessPaidInParts(Pj.K5510M80_BIRONCEKIAY_SARKAN_TUTAR - Dev, Fark, Sirket);
}
double TK5510M80::DoGetBirAyOnceKalanDiger(const puantaj_record& Pj, double Dev) {
    return Pj.K5510M80_BIRONCEKIAY_SARKAN_TUTAR - Dev - Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR;
}
double TK5510M80::DoGetBirAyOnceKalanToplam(const puantaj_record& Pj, double Dev) {
    return DoGetBirAyOnceKalanDiger(Pj, Dev);
}
