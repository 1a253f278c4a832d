// Remissions of the incentive laws, the last adjustments of the net pay, and its rounding.

#include <cmath>

#include "framework/foundation/settings.h"
#include "framework/foundation/versions.h"
#include "module/common/company_parameters.h"
#include "module/engine/incentives/arge.h"
#include "module/engine/incentives/laws.h"
#include "module/engine/calculation/brut2net_run.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/incentives/terkin_hesaplayici.h"
#include "platform/runtime/rounding.h"

// Asks one TTerkinHesaplayici for the remission under each law and copies the results into Pj. A
// block whose version or setting test fails leaves its fields of Pj as they were. Amounts are
// stored as the calculator returns them, except where RoundAmount is applied here. AdjustNetPay
// reads gv_terkin, so it has to run after this.
void Brut2NetRun::CalculateRemissions() {
    const TTerkinHesaplayici laws(R.SicilNo, isyeri_, Pj, Mas, P, calculated_.year, calculated_.month, R.Fark);
    const double firstRate = Amount(*P.Gelir, u"ORAN1");
    const bool since4012 = IsApprovedVersionAtLeast(4, 0, 12);
    const bool since5010 = IsVersionAtLeast5010();

    Pj.gv_terkin = RoundAmount(laws.Kanun5084GvTerkinDegerleriniHesapla(firstRate).Tutar);
    Pj.isvr_terkin = laws.Kanun5084SskTerkinDegerleriniHesapla().Tutar;
    if (since4012) {
        // This result carries two sets of days and base but a single amount, so Tutar is stored
        // once for both.
        const TTerkin newHire = laws.Kanun5763M20TerkinDegerleriniHesapla();
        Pj.TK5763M20_TERKIN_GUN1 = newHire.Gun;
        Pj.K5763M20_TERKIN_MATRAH1 = newHire.Matrah;
        Pj.TK5763M20_TERKIN_GUN2 = newHire.Gun2;
        Pj.K5763M20_TERKIN_MATRAH2 = newHire.Matrah2;
        Pj.K5763M20_TERKIN_TUTAR = newHire.Tutar;

        const TTerkin fivePoints = laws.Kanun5763M24TerkinDegerleriniHesapla();
        Pj.TK5763M24_TERKIN_GUN = fivePoints.Gun;
        Pj.K5763M24_TERKIN_TUTAR = fivePoints.Tutar;
        Pj.K5763M24_TERKIN_MATRAH = fivePoints.Matrah;
        Pj.K5763M24_TERKIN_UCRET = fivePoints.Ucret;

        Pj.K4857M30_TERKIN_TUTAR = laws.Kanun4857M30TerkinDegerleriniHesapla().Tutar;

        const TTerkin law5921 = laws.Kanun5921GM9TerkinDegerleriniHesapla();
        Pj.TK5921GM9_TERKIN_GUN = law5921.Gun;
        Pj.K5921GM9_TERKIN_TUTAR = law5921.Tutar;
        Pj.K5921GM9_TERKIN_MATRAH = law5921.Matrah;
        Pj.K5921GM9_TERKIN_UCRET = law5921.Ucret;
    }
    if (IsApprovedVersionAtLeast(7, 0, 2)) Pj.K6486_TERKIN_TUTAR = laws.Kanun6486TerkinDegerleriniHesapla().Tutar;
    Pj.K6645_TERKIN_TUTAR = laws.Kanun6645Madde28SSKTerkinDegerleriniHesapla().Tutar;
    Pj.KHK687_TERKIN_TUTAR = laws.KHK687SSKTerkinDegerleriniHesapla().Tutar;
    Pj.KHK687_GV_TERKIN_TUTAR = laws.KHK687GVTerkinDegerleriniHesapla(firstRate).Tutar;
    Pj.KHK687_DV_TERKIN_TUTAR = laws.KHK687DVTerkinDegerleriniHesapla().Tutar;
    Pj.K6322_TERKIN_ISVEREN_TUTAR = laws.Kanun6322IsverenTerkinDegerleriniHesapla().Tutar;
    Pj.K6322_TERKIN_ISCI_TUTAR = laws.Kanun6322IsciTerkinDegerleriniHesapla().Tutar;
    Pj.K6322_GV_TERKIN_TUTAR = laws.Kanun6322GVTerkinDegerleriniHesapla(firstRate).Tutar;
    if (since5010) {
        const TTerkin law6111 = laws.Kanun6111GM10TerkinDegerleriniHesapla();
        Pj.TK6111GM10_TERKIN_GUN = law6111.Gun;
        Pj.K6111GM10_TERKIN_TUTAR = law6111.Tutar;
        Pj.K6111GM10_TERKIN_MATRAH = law6111.Matrah;
        Pj.K6111GM10_TERKIN_UCRET = law6111.Ucret;

        const TTerkin law5921 = laws.Kanun5921EM2TerkinDegerleriniHesapla();
        Pj.TK5921EM2_TERKIN_GUN = law5921.Gun;
        Pj.K5921EM2_TERKIN_TUTAR = law5921.Tutar;
        Pj.K5921EM2_TERKIN_MATRAH = law5921.Matrah;
        Pj.K5921EM2_TERKIN_UCRET = law5921.Ucret;
    }

    const TTerkin additional = laws.Kanun4447GM19SSKTerkinDegerleriniHesapla(sicilKanun_);
    Pj.TK4447GM19_TERKIN_GUN = additional.Gun;
    Pj.K4447GM19_TERKIN_TUTAR = additional.Tutar;
    Pj.K4447GM19_TERKIN_ISZ_TUTAR = additional.Issizlik;
    // Where the minimum wage is exempt from a tax, none of that tax is left to be remitted.
    if (!lastClosedPart_.hasMinimumWageExemption && Text(*P.Glob, u"ASGUCRGV_MUAF") != u"E")
        Pj.K4447GM19_GV_TERKIN_TUTAR = laws.Kanun4447GM19GVTerkinDegerleriniHesapla(firstRate).Tutar;
    // The stamp tax has an exemption setting of its own, so a month can have this remission
    // without the income tax one above, or the reverse.
    if (!lastClosedPart_.hasMinimumWageExemption && Text(*P.Glob, u"ASGUCRDV_MUAF") != u"E")
        Pj.K4447GM19_DV_TERKIN_TUTAR = laws.Kanun4447GM19DVTerkinDegerleriniHesapla().Tutar;

    const TTerkin support7166 = laws.Kanun7166M8UcretTerkinDegerleriniHesapla();
    Pj.TK7166M8_TERKIN_GUN = support7166.Gun;
    Pj.K7166M8_TERKIN_TUTAR = support7166.Tutar;
    const TTerkin support7256 = laws.Kanun7256M28UcretTerkinDegerleriniHesapla();
    Pj.TK7256M28_TERKIN_GUN = support7256.Gun;
    Pj.K7256M28_TERKIN_TUTAR = support7256.Tutar;
    const TTerkin article30 = laws.Kanun4447GM30TerkinDegerleriniHesapla();
    Pj.TK4447M30_TERKIN_GUN = article30.Gun;
    Pj.K4447M30_TERKIN_TUTAR = article30.Tutar;
    Pj.K4447M30_ISZTER_TUTAR = article30.Issizlik;
    if (Mas.K4447GM26_TERKIN) {
        const TTerkin article26 = laws.Kanun4447GM26TerkinDegerleriniHesapla(openPart_.remissionDays);
        // The days come from the open part, not from the result as with the other laws. The cast
        // drops a fraction, so 12.5 days would be stored as 12.
        Pj.TK4447GM_26_HESAPLANAN_GUN = int(openPart_.remissionDays);
        Pj.K4447GM26_TERKIN_SGK_TUTAR = article26.Tutar;
        Pj.K4447GM26_TERKIN_ISZ_TUTAR = article26.Issizlik;
    }

    if (TArge::DoGetIsSystemApplicable()) Pj.arge_terkin_tutar = laws.Kanun5746SskTerkinDegerleriniHesapla().Tutar;
    Pj.arge_gv_terkin_tutar = RoundAmount(laws.Kanun5746GvTerkinDegerleriniHesapla().Tutar);
    Pj.arge_dv_terkin = RoundAmount(laws.Kanun5746DVTerkinDegerleriniHesapla().Tutar);

    // Has to stay last, because it works on the amounts that the lines above have put into Pj.
    StoreSumsOfRemissions(Pj);
}

void Brut2NetRun::AdjustNetPay() {
    if (Mas.Neti == 0 && AddsRemittedTaxToNet(*P.KodPrm)) Pj.net_ucret += Pj.gv_terkin;
    if (Mas.UCUS_GOR && Pj.SigortaMuaf > 0) {
        // The share is a percentage, and 10 stands in when the setting is zero or negative. A
        // SigortaMuaf of 2000 adds 200 to the net pay then, and 300 with a setting of 15.
        const double share = Amount(*P.Glob, u"MAXSIGORTAMUAF");
        Pj.net_ucret += Pj.SigortaMuaf * (share > 0 ? share : 10) / 100;
    }
}

// Rounds the net pay to a multiple of the company's rounding unit. Amounts that were rounded away are carried from
// month to month until they suffice to round the other way.
void Brut2NetRun::RoundNetPay() {
    const double unit = Amount(*P.Sirket, u"YUVARLAMABAZI");
    // Employees who leave and a year-end closing are left to SettleCarriedRounding, which tests
    // the same two conditions the other way round. Returning here leaves the net pay and both
    // rounding fields untouched.
    if (unit == 0 || !Mas.yuvarlama || LeavesInMonth() || ClosesRoundingAtYearEnd()) return;
    const bool negative = Pj.net_ucret < 0;
    // The steps below work on the absolute value, so the direction flips for a negative net. With
    // 'A' the signed net therefore goes down in both cases: with a unit of 10, 1234 becomes 1230
    // and -1234 becomes -1240.
    const bool down = (yuvBoAl_ == 'A') != negative;
    const double net = std::fabs(Pj.net_ucret);

    Pj.yuv_borcu = Mas.yuvarlamafarki;
    // Rounding to nine places first keeps a binary fraction from losing a unit: 0.3 / 0.1 gives
    // slightly less than 3, which truncation alone would turn into 2.
    const double units = double(Truncate(RoundHalfAway(net / unit, 9)));
    const bool whole = RoundAmount(units * unit) == RoundAmount(net);
    double rounded = whole ? net : (down ? units : units + 1) * unit;
    const double roundedAway = down ? net - rounded : rounded - net;
    // The distance to the next multiple in the other direction. With a unit of 10, a net of 1234
    // and rounding down, 4 is rounded away and 6 would be needed. A carried 5 is too little, so
    // 1230 is paid and 9 is carried. With that 9, the same net a month later pays 1240 and carries
    // 3. An exact match also rounds the other way and carries 0.
    const double oppositeWay = unit - roundedAway;
    if (RoundAmount(oppositeWay) > RoundAmount(Pj.yuv_borcu)) {
        Pj.yuv_borcu += roundedAway;
    } else {
        rounded = down ? net + oppositeWay : net - oppositeWay;
        Pj.yuv_borcu -= oppositeWay;
    }
    Pj.yuv_borcu = RoundAmount(Pj.yuv_borcu);
    // The amount that rounding adds to the net pay; negative when it lowers it.
    Pj.yuv_miktari = RoundAmount(negative ? net - rounded : rounded - net);
    Pj.net_ucret = negative ? -rounded : rounded;
}

// Settles the carried rounding amount with the net pay of an employee who leaves, and at the year's end with
// everybody's if the company has chosen that.
void Brut2NetRun::SettleCarriedRounding() {
    if (!LeavesInMonth() && !ClosesRoundingAtYearEnd()) return;
    // With 'A' the carried amount was kept back from the employee and is now paid out; otherwise
    // it was paid in excess and is now deducted.
    const double sign = yuvBoAl_ == 'A' ? 1 : -1;
    Pj.net_ucret += sign * Mas.yuvarlamafarki;
    if (Mas.yuvarlamafarki > 0) Pj.yuv_miktari = sign * Mas.yuvarlamafarki;
    Pj.yuv_borcu = 0;
}

// Earnings carried over from earlier months raise the premiums and so lower the net pay. Returns what must be paid back
// for the share of them that was agreed as net. The loss is found by calculating the month without them.
double Brut2NetRun::CalculateNetLostToCarriedEarnings() {
    // The trial run below sets this flag, so a call from within it ends here instead of starting a
    // further run.
    if (Mas.DoNotUseSarkanValues) return 0;
    const double used = Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR + Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR;
    const double usedNet = Pj.K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR + Pj.K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR;
    // Besides having nothing to pay back, a zero total would be the divisor in the last line.
    if (used == 0 || usedNet == 0) return 0;

    // The trial works on copies, so this run's own inputs and request keep their values. The
    // request only points to the inputs, so the copy must live until CalculateBrut2Net returns.
    Brut2NetInputs inputs = inputs_;
    inputs.mas.DoNotUseSarkanValues = true;
    Brut2NetRequest request = R;
    request.Inputs = &inputs;
    request.CountDenominations = false;
    request.ExcludeCarriedGross = true;
    request.SigortaMuafList = nullptr;
    puantaj_record without;
    CalculateBrut2Net(without, P, request);
    // If 1000 of carried earnings were used, 400 of them agreed as net, and the net pay is 5200
    // without them and 5060 with them, the result is 0.4 * 140 = 56.
    return RoundAmount(usedNet / used * (without.net_ucret - Pj.net_ucret));
}

void Brut2NetRun::ClearUncountedDays() {
    if (!Mas.ssk) Pj.ssk_norm_gun = Pj.ssk_izin_gun = Pj.ssk_tatil_gun = 0;
    // A difference payroll keeps ssk_tatil_gun, which is cleared only for employees without `ssk`.
    if (R.Fark) Pj.ssk_norm_gun = Pj.ssk_izin_gun = Pj.maden_gun = Pj.UzakCalismaGun = Pj.UzakArgeGun = 0;
}
