// Premium bases of the employee-month: floor and ceiling, the employer's base, wage and bonus, leave and mining.

#include <algorithm>
#include <utility>

#include "module/engine/calculation/brut2net_run.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/premium_steps.h"
#include "platform/runtime/rounding.h"

// Adds earnings that exceeded the premium ceiling of the two months before to this month's premium base.
void Brut2NetRun::AddCarriedExcess() {
    // Carried excess is added only to a month that has a premium base of its own.
    if (k5510M80_ && Pj.ssk_isci_mat_hes > 0 && !Mas.DoNotUseSarkanValues) {
        TK5510M80::DoUpdatePJWithPrevious2MonthsSarkanAmounts(Pj, Mas);
        Pj.ssk_isci_mat_hes += TK5510M80::DoGetPrevious2MonthsTotalSarkanValue(Mas);
        TK5510M80::DoUpdateIsciMatHesWithOncekiAyIciSarkanYardimVeUcretDegerleri(Pj, Mas);
    }
    // Deductions may have pushed the bases below zero. They are raised to 0 only after the carried
    // excess has been added.
    Pj.ssk_isci_mat_hes = ZeroIfNegative(Pj.ssk_isci_mat_hes);
    // Untaxed mining pay of 2,000 in a base of 10,000 gives 0.2. Without a base the share stays 0,
    // which also avoids dividing by zero.
    if (Pj.ssk_isci_mat_hes > 0) untaxedMiningShare_ = std::min(1.0, untaxedMiningPay_ / Pj.ssk_isci_mat_hes);
    Pj.gayri_safi_kazanc = ZeroIfNegative(Pj.gayri_safi_kazanc);
    Pj.dv_mat_hes = ZeroIfNegative(Pj.dv_mat_hes);
}

// Works out the bases in a fixed order, each step changing what the next one reads in `Pj`. Rates
// and the month's ceiling are set even for an employee without premiums, for whom the rest is
// skipped.
void Brut2NetRun::CalculatePremiums() {
    const bool incentive = lastClosedPart_.hasEmployerUnemploymentIncentive;
    SetPremiumRates(Pj, Mas, P, current_.year, current_.month, incentive, k5510M80_);
    monthCeiling_ = Amount(*P.Glob, u"SSK_TAV");
    if (!Mas.ssk) return;

    taban_ = TPuantajHesap::DoCalculateSSKTabanValue(*P.Glob);
    CalculateLeavePartOfWorkerBase();
    tavan_ = TPuantajHesap::DoCalculateSSKTavanValue(Pj, Mas, *P.Glob, *P.KodPrm, raporlu_);
    if (Mas.YabanciOzel) SplitDaysOfAugust2003();
    ApplyCeiling();
    // From here on `isci_gun` covers the whole month: 12 days after 18 earlier ones make 30. The
    // floors and ceilings below rely on that, while the leave step above needed the days of this
    // part alone.
    Pj.isci_gun = Pj.ssk_norm_gun + Pj.ssk_izin_gun + Mas.dev_normal_gun + Mas.Dev_izin_gun;
    CalculateEmployerBase();
    ApplyCompanyRules();
    if (k5510M80_) SplitWageAndBonus();
    CalculateFloorDifference();
    AdjustLeaveBases();
    // A difference payroll reports the days from `Mas` instead of those of its lines. The switch
    // waits until the floor and leave steps have used the days of the lines, and comes before the
    // mining bases and the premiums.
    if (R.Fark) {
        Pj.ssk_norm_gun = Pj.FarkNormalGun = Mas.dev_normal_gun;
        Pj.ssk_izin_gun = Pj.FarkIzinGun = Mas.Dev_izin_gun;
        Pj.maden_gun = Pj.FarkMadenGun = Mas.dev_maden_gun;
        Pj.UzakCalismaGun = Pj.FarkUzakCalGun = Mas.dev_uzak_cal_gun;
        Pj.UzakArgeGun = Pj.FarkUzakArgeGun = Mas.dev_uzak_arge_gun;
    }
    CalculateMiningBases();
    CalculatePremiumsByBranch(Pj, Mas, P, current_.year, current_.month, incentive, k5510M80_);
}

void Brut2NetRun::CalculateLeavePartOfWorkerBase() {
    if (Pj.isci_gun == 0) return;
    const double floorOfDay = taban_ / 30;
    const double allDays = Pj.isci_gun + Mas.dev_normal_gun + Mas.Dev_izin_gun;
    const double allBase = Pj.ssk_isci_mat_hes + Mas.dev_normal_mat + Mas.dev_izin_mat;
    // If the month as a whole reaches the floor, leave pay below it is raised to the floor of its
    // days: at 900 a day, 10 days give 9,000. Otherwise the base is spread evenly over the days:
    // 18,000 for 30 days gives 10 leave days 6,000, and the old value is kept in
    // `ssk_isci_izin_hesTabanAlti`.
    if (floorOfDay * allDays <= allBase) {
        if (floorOfDay * (Pj.ssk_izin_gun + Mas.Dev_izin_gun) > Pj.ssk_isci_izin_hes + Mas.dev_izin_mat)
            Pj.ssk_isci_izin_hes = floorOfDay * Pj.ssk_izin_gun;
    } else {
        Pj.ssk_isci_izin_hesTabanAlti = Pj.ssk_isci_izin_hes;
        Pj.ssk_isci_izin_hes = Pj.ssk_isci_mat_hes / Pj.isci_gun * Pj.ssk_izin_gun;
    }
    // Raising leave to the floor must not make it larger than the base that contains it.
    Pj.ssk_isci_izin_hes = RoundAmount(std::min(Pj.ssk_isci_izin_hes, Pj.ssk_isci_mat_hes));
}

void Brut2NetRun::ApplyCeiling() {
    if (IsSplitCeilingMonth(P)) {
        SplitCeilingMonthBases(Pj, inputs_, P, raporlu_, calculated_.year, calculated_.month);
        return;
    }
    // The flag must be set before the base is cut, or the excess could no longer be seen.
    Pj.tavdan = Pj.ssk_isci_mat_hes > tavan_;
    Pj.ssk_isci_mat_hes = std::min(Pj.ssk_isci_mat_hes, tavan_);
    // Leave has a ceiling of its own by days: with 150,000 for the month, 6 days allow 30,000. A
    // difference payroll doesn't apply it.
    if (!R.Fark) Pj.ssk_isci_izin_hes = std::min(Pj.ssk_isci_izin_hes, monthCeiling_ / 30 * Pj.ssk_izin_gun);
}

void Brut2NetRun::CalculateEmployerBase() {
    const double floorOfDay = taban_ / 30;
    const double floor = floorOfDay * Pj.isci_gun;
    const double workerBase = Pj.ssk_isci_mat_hes + Pj.Kisa_Calisma_Fark + Mas.dev_normal_mat + Mas.dev_izin_mat;
    const double earlierBase = Mas.dev_normal_ima + Mas.dev_izin_ima;
    const bool apprentice = Mas.ssk_durum == 'C';
    // Apprentices and difference payrolls are never raised to the floor.
    const bool raisedToFloor = floor > workerBase && !apprentice && !R.Fark;

    // If the month's wages so far are below the floor, the employer pays the premium up to it. In February, he pays the
    // floor for all days of this part, even if an earlier part was above it. Companies with KELVO in their title are an
    // exception: there, as in all other months, the parts pay the floor together.
    if (raisedToFloor && calculated_.month == 2 && !Text(*P.Sirket, u"UNVAN").contains(u"KELVO")) {
        Pj.ssk_isvr_mat_hes = floorOfDay * (Pj.ssk_norm_gun + Pj.ssk_izin_gun);
        Pj.ssk_isvr_izin_hes = floorOfDay * Pj.ssk_izin_gun;
        return;
    }
    if (raisedToFloor) {
        // Earlier parts count with what the employer has already paid on: a floor of 27,000 after
        // 12,000 leaves 15,000.
        Pj.ssk_isvr_mat_hes = floor - earlierBase;
        Pj.ssk_isvr_izin_hes = floorOfDay * (Pj.ssk_izin_gun + Mas.Dev_izin_gun) - Mas.dev_izin_ima;
        return;
    }
    // Earlier parts enter with the worker's base and leave with the employer's, so a raise to the
    // floor is made up for later. If they had 8,000 and 10,000, a base of 30,000 now gives 28,000.
    Pj.ssk_isvr_mat_hes = workerBase - earlierBase;
    Pj.ssk_isvr_izin_hes = Pj.ssk_isci_izin_hes + Mas.dev_izin_mat - Mas.dev_izin_ima;
    if (Pj.ssk_izin_gun != 0 && !apprentice && Pj.ssk_isvr_izin_hes / Pj.ssk_izin_gun < floorOfDay)
        Pj.ssk_isvr_izin_hes = floorOfDay * Pj.ssk_izin_gun;
    const double ceiling = monthCeiling_ / 30 * Pj.isci_gun;
    // Both sides are rounded so that a fraction of the smallest unit doesn't count as exceeding
    // the ceiling.
    if (Pj.isci_gun > 0 && RoundAmount(Pj.ssk_isvr_mat_hes + earlierBase) > RoundAmount(ceiling)) {
        Pj.tavdan = true;
        Pj.ssk_isvr_mat_hes = ZeroIfNegative(ceiling - earlierBase - Pj.ssk_isvr_izin_hes);
    }
}

void Brut2NetRun::ApplyCompanyRules() {
    // Subtracting the earlier parts can make the employer's bases negative; with H they become 0
    // here.
    if (Text(*P.KodPrm, u"SSKEKSI") == u"H") {
        Pj.ssk_isvr_izin_hes = ZeroIfNegative(Pj.ssk_isvr_izin_hes);
        Pj.ssk_isvr_mat_hes = ZeroIfNegative(Pj.ssk_isvr_mat_hes);
    }
    if (IsYes(*P.KodPrm, u"SSKGUNKONT") && Pj.isci_gun == 0)
        Pj.ssk_isvr_izin_hes = Pj.ssk_isvr_mat_hes = Pj.ssk_isci_mat_hes = Pj.ssk_isci_izin_hes = 0;

    // Cuts off instead of rounding: with a unit of 1,000, a base of 123,456 becomes 123,000. Only
    // the employer's total is cut.
    const auto cutTo = [this](double unit) {
        Pj.ssk_isvr_mat_hes = double(Truncate(Pj.ssk_isvr_mat_hes / unit)) * unit;
    };
    switch (Letter(*P.KodPrm, u"FIELD_SEC", '0')) {
        case '1': cutTo(1000); break;
        case '2': cutTo(10000); break;
        case '3': cutTo(100000); break;
        case '4': cutTo(1000000); break;
    }
}

// The calls share `Pj`, and their order matters: the bonus is tested after wage and bonus have
// been updated, and the SARKAN amounts are taken last, from the adjusted record.
void Brut2NetRun::SplitWageAndBonus() {
    TK5510M80::DoEkKazanclariDagit(Pj, *P.KodPrm);
    TK5510M80::DoUpdatePJWithIsverenUcretAndIkramiyeValues(Pj, Mas);
    TK5510M80::DoUpdatePJWithIsciUcretAndIkramiyeValues(Pj, Mas);
    if (Pj.ssk_isvr_ikramiye_hes <= 0)
        TK5510M80::DOUcretTavanFarkiniYardimTutarlarinaEkle(Pj, Mas);
    else
        TK5510M80::DoUcretTavanFarkiniYardimTutarlarindanEksilt(Pj, Mas);
    Pj.K5510M80_SARKAN_TUTAR = TK5510M80::DoGetSarkanAmount(Pj, R.Fark);
    Pj.K5510M80_NET_SARKAN_TUTAR = TK5510M80::DoGetNetSarkanAmount(Pj, R.Fark);
    Pj.K5510M80_ARGE_SARKAN_TUTAR = TK5510M80::DoGetArgeSarkanAmount(Pj, R.Fark);
}

void Brut2NetRun::CalculateFloorDifference() {
    // Bonuses don't help to reach the floor. With a base of 30,000 that includes a bonus of 5,000,
    // wages are 25,000, and a floor of 27,000 leaves a difference of 2,000.
    const double wages = Pj.ssk_isci_mat_hes + Mas.dev_normal_mat + Mas.dev_izin_mat + Pj.Kisa_Calisma_Fark -
                         (Pj.ssk_isci_ikramiye_hes + Mas.DEV_SSK_ISC_IKRAMIYE);
    const double floor = Mas.ssk_durum == 'C' ? 0 : taban_ / 30 * Pj.isci_gun;  // apprentices have no floor
    // Rounding serves only the comparison, so that tiny remainders don't create a difference; the
    // result itself isn't rounded.
    Pj.ssk_isci_taban_fark = RoundHalfAway(floor, 2) > RoundHalfAway(wages, 2) ? floor - wages : 0;
}

void Brut2NetRun::AdjustLeaveBases() {
    const bool proportional = IsYes(*P.Glob, u"UCRIZINHESAP");
    if (proportional && Pj.isci_gun != 0) {
        const double earlierBase = Mas.dev_normal_mat + Mas.dev_izin_mat;
        // Takes leave bases for the whole month. The worker's is kept as such in
        // `ssk_isci_izin_hesTabanAlti`, then the leave of earlier parts is subtracted from both.
        const auto setLeave = [&](double worker, double employer) {
            Pj.ssk_isci_izin_hesTabanAlti = worker;
            Pj.ssk_isci_izin_hes = worker - Mas.dev_izin_mat;
            Pj.ssk_isvr_izin_hes = employer - Mas.dev_izin_mat;
        };
        if (k5510M80_) {
            const double wage = Pj.K5510M80_UCRET_TUTAR + Mas.DEV_SSK_TABI_UCRET;
            const double leave = Pj.K5510M80_IZIN_UCRET_TUTAR + Mas.DEV_SSK_TABI_IZIN_UCRET;
            // Leave shrinks as much as the wage did: if 40,000 was limited to 32,000, leave pay of
            // 10,000 counts with 8,000. Without any wage the earlier values stay.
            if (wage != 0)
                setLeave((Pj.ssk_isci_ucret_hes + Mas.DEV_SSK_ISC_UCRET) / wage * leave,
                         (Pj.ssk_isvr_ucret_hes + Mas.DEV_SSK_ISVR_UCRET) / wage * leave);
        } else {
            const double leaveDays = Pj.ssk_izin_gun + Mas.Dev_izin_gun;
            // Here leave gets its share by days: 30,000 for 30 days gives 6 leave days 6,000.
            setLeave((Pj.ssk_isci_mat_hes + earlierBase) / Pj.isci_gun * leaveDays,
                     (Pj.ssk_isvr_mat_hes + earlierBase) / Pj.isci_gun * leaveDays);
        }
    }

    // Normally the employer's leave base can't exceed his base for this part. With UCRIZINHESAP,
    // or E in SSKEKSI, it may, up to that base plus the worker's bases of earlier parts; beyond
    // this it falls back to the base of this part.
    if (!proportional && Text(*P.KodPrm, u"SSKEKSI") != u"E")
        Pj.ssk_isvr_izin_hes = std::min(Pj.ssk_isvr_izin_hes, Pj.ssk_isvr_mat_hes);
    else if (Pj.ssk_isvr_mat_hes + Mas.dev_normal_mat + Mas.dev_izin_mat < Pj.ssk_isvr_izin_hes)
        Pj.ssk_isvr_izin_hes = Pj.ssk_isvr_mat_hes;
}

void Brut2NetRun::CalculateMiningBases() {
    if (!k5510M80_) {
        // Leave is taken out of both bases first, so the mining share is worked out from pay for
        // the other days.
        Pj.maden_isvr_hes = TPuantajHesap::MadenIsverenHesabi(Pj, Pj.ssk_isvr_mat_hes - Pj.ssk_isvr_izin_hes);
        Pj.maden_isci_hes = TPuantajHesap::MadenIsciHesabi(Pj, Pj.ssk_isci_mat_hes - Pj.ssk_isci_izin_hes);
        return;
    }
    double employerTolerance = 0;
    double workerTolerance = 0;
    // This call receives `employerTolerance`, which the excess below uses, so it must stay ahead
    // of that.
    Pj.maden_isvr_hes = TK5510M80::DoCalculateMadenIsvrHes(Pj, Mas, BrutArgeSSKMatrahi, IzinSSKMatrahi, tavan_,
                                                           *P.KodPrm, R.Fark, employerTolerance);
    Pj.maden_isci_hes = TK5510M80::DoCalculateMadenIsciHes(Pj, Mas, BrutArgeSSKMatrahi, IzinSSKMatrahi, tavan_,
                                                           *P.KodPrm, R.Fark, workerTolerance);
    Pj.ayicidahil_diger_tavanfazlasi_isvr_hes =
        TK5510M80::DoCalculateAyIciDahilDigerHesTavanFazlasi(Pj, Mas, tavan_, employerTolerance);
}

// Foreign employees have paid invalidity premiums since 6 August 2003, so that month is split into 5 and 25 days.
void Brut2NetRun::SplitDaysOfAugust2003() {
    int first = 5;
    int second = 25;
    // Someone hired on 4 August has 6 - 4 = 2 days in the first period. Hired on the 10th, he gets
    // -4, which is moved below and leaves 25 - 4 = 21 days in the second.
    if (Mas.giristar > EncodeDate(2003, 8, 1)) first = 6 - DecodeDate(Mas.giristar).day;
    // Leaving on the 20th gives 15 days in the second period; leaving on the 3rd gives -2, which
    // shortens the first to 3.
    if (Mas.Cikistar > 0 && Mas.Cikistar < EncodeDate(2003, 8, 30)) second = DecodeDate(Mas.Cikistar).day - 5;
    if (second < 0) first += std::exchange(second, 0);
    if (first < 0) second += std::exchange(first, 0);

    const int days = int(RoundHalfEven(Pj.ssk_norm_gun + Pj.ssk_izin_gun));
    // If fewer days are paid, the second period loses them first: 20 days become 5 and 15.
    if (first + second > days) {
        if (first < days) {
            second = days - first;
        } else {
            first = days;
            second = 0;
        }
    }
    // Leave is placed in the second period as far as it fits, the rest in the first: 8 leave days
    // against 3 days there are split into 3 and 5. What remains of each period is normal days.
    if (Pj.ssk_izin_gun > 0) {
        const int leave = int(Truncate(Pj.ssk_izin_gun));
        Pj.Yabanci2IGun = second >= Pj.ssk_izin_gun ? leave : second;
        Pj.Yabanci1IGun = leave - Pj.Yabanci2IGun;
        second -= Pj.Yabanci2IGun;
        first -= Pj.Yabanci1IGun;
    }
    Pj.Yabanci1NGun = first;
    Pj.Yabanci2NGun = second;
}
