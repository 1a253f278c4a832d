// Adds each payroll line to the month's earnings, days and bases, and limits the month to thirty days.

#include <algorithm>

#include "module/engine/calculation/brut2net_run.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/premium_steps.h"
#include "module/engine/days/line_days.h"
#include "module/common/wage_conversion.h"
#include "platform/runtime/rounding.h"

// AddToPremiumBase runs before AddPayLine, because AddPayLine may change the line's `carpan`,
// `deger` and `gv`. Lines that are neither deductions nor pay are passed over.
void Brut2NetRun::AddUpLines() {
    // Allowances for private insurance (`Sbrut`) share one exemption from premiums, so they enter the premium base as
    // one line.
    const Brut2NetTraR insuranceAllowance = BuildCarriedGrossLine(inputs_);
    bool isInsuranceAdded = false;
    for (Brut2NetTraR& line : inputs_.lines) {
        if (line.tip == Deduction) {
            AddDeductionLine(line);
        } else if (IsPay(line.tip)) {
            // The zero is written into `inputs_`, so a later run that is given the same inputs
            // sees it too.
            if (R.ExcludeCarriedGross && line.NetSarkanBrutu) line.tutar = line.PNeti = 0;
            Pj.aynakbrut += line.tutar;
            if (line.ssk && Mas.ssk) {
                if (!(line.Sbrut && k5510M80_)) {
                    AddToPremiumBase(line);
                } else if (!isInsuranceAdded) {
                    // The first `Sbrut` line brings in the combined line and later ones add
                    // nothing to the premium base, but each still goes through AddPayLine with its
                    // own amount.
                    AddToPremiumBase(insuranceAllowance);
                    isInsuranceAdded = true;
                }
            }
            AddPayLine(line);
        }
    }
    // AddToPremiumBase fills this split whatever the flag says, so it has to be cleared when
    // `k5510M80_` is off.
    if (!k5510M80_) {
        Pj.K5510M80_UCRET_TUTAR = Pj.K5510M80_MADEN_UCRET_TUTAR = Pj.K5510M80_IZIN_UCRET_TUTAR = 0;
        Pj.K5510M80_EKKAZANC_TUTAR = Pj.K5510M80_MADEN_EKKAZANC_TUTAR = 0;
        Pj.K5510M80_YARDIM_TUTAR = Pj.K5510M80_NET_YARDIM_TUTAR = Pj.K5510M80_ARGE_YARDIM_TUTAR = 0;
        BrutArgeSSKMatrahi = 0;
    }
}

// Only what the exemption leaves is divided: a line of 1,000 with 200 exempt adds 800. Lines with
// premium days are wage, lines without them are bonus if `UcreteDahil` is set, and otherwise
// allowances.
void Brut2NetRun::AddToPremiumBase(const Brut2NetTraR& line) {
    const double exempt = AddLineToWorkerBase(Pj, Mas, line, *P.Glob, IzinSSKMatrahi, ArgeSSKMatrahi);
    Pj.ToplamSskMuafiyetTutari += exempt;
    const double part = line.tutar - exempt;
    const bool research = line.Maden == 'A';
    const bool mining = research || line.Maden == 'E' || line.Maden == 'I';
    if (line.Maden == 'E' && !line.gv) untaxedMiningPay_ += part;

    if (line.ssk_gun != 'H') {
        Pj.K5510M80_UCRET_TUTAR += part;
        if (research) BrutArgeSSKMatrahi += part;
        // Leave is tested first, so leave pay for research counts as leave and not as mining wage,
        // though BrutArgeSSKMatrahi includes it.
        if (line.ssk_gun == 'I')
            Pj.K5510M80_IZIN_UCRET_TUTAR += part;
        else if (mining)
            Pj.K5510M80_MADEN_UCRET_TUTAR += part;
    } else if (line.UcreteDahil) {
        // The wage total includes the bonus. Whoever wants the plain wage must subtract
        // K5510M80_EKKAZANC_TUTAR, and adding the two would count the bonus twice.
        Pj.K5510M80_UCRET_TUTAR += part;
        Pj.K5510M80_EKKAZANC_TUTAR += part;
        if (research) BrutArgeSSKMatrahi += part;
        if (mining) {
            Pj.K5510M80_MADEN_UCRET_TUTAR += part;
            Pj.K5510M80_MADEN_EKKAZANC_TUTAR += part;
        }
    } else {
        Pj.K5510M80_YARDIM_TUTAR += part;
        if (research) Pj.K5510M80_ARGE_YARDIM_TUTAR += part;
        Pj.K5510M80_NET_YARDIM_TUTAR += TK5510M80::DoGetNetYardimBrutTutar(part, line.SarkanTipi, *P.KodPrm);
    }
}

void Brut2NetRun::AddPayLine(Brut2NetTraR& line) {
    const bool research = line.Maden == 'A';
    // `I` wins over research in whichever order the lines come: it clears an `Arge` set before,
    // and `itibari` keeps later research lines from setting it again.
    if (line.Maden == 'I' && (line.tutar != 0 || Mas.DEV_MADEN_MAT != 0)) {
        Pj.itibari = true;
        Pj.Arge = false;
    } else if (research && !Pj.itibari && (line.tutar != 0 || Mas.DEV_MADEN_MAT != 0)) {
        // If an earlier part of the month paid for research work (DEV_MADEN_MAT), this part counts as research, too.
        Pj.Arge = true;
    }
    if (line.nakdi) {
        Pj.brut += line.tutar;
        if (research) Pj.arge_brut += line.tutar;
    }

    const double exempt = line.gv && Mas.gelir_vergisi ? AddToIncomeTaxBase(line) : 0;
    // AddToIncomeTaxBase may just have cleared `gv` of a research line. Testing `research` as well
    // keeps such pay in both totals, with nothing exempt.
    if (line.gv || research) {
        BrutGVMatrahi += line.tutar - exempt;
        if (research) BrutArgeGVMatrahi += line.tutar - exempt;
    }
    if (line.dv && Mas.damga) {
        Pj.dv_mat_hes += line.tutar;
        if (research) Pj.arge_dv_mat_hes += line.tutar;
    }

    // The letter is replaced only after the exemption has used the old one. The new letter decides
    // the days: G takes the value as it is, S converts it with `Mas.GS`, and others give none.
    line.carpan = WageMultiplier(line.carpan, Mas.ucret_nevi);
    double days = 0;
    if (line.carpan == 'G') days = line.deger;
    if (line.carpan == 'S') days = DailyToHourlyAmount(line.deger, Mas.GS);
    AddDays(line, days, exempt);
    // An item is sick leave when its name says so ("RAPOR").
    if (line.kykm_adi.contains(u"RAPOR") && line.deger >= 30) raporlu_ = true;
}

double Brut2NetRun::AddToIncomeTaxBase(Brut2NetTraR& line) {
    // Research pay without YERINDE_ARGE stays out of `gayri_safi_kazanc`. It still raises
    // `SigortaMuafMat` if it bears premiums, has premium days and isn't `OzelSigortaBrutu`.
    if (line.Maden == 'A' && !Mas.YERINDE_ARGE) {
        line.gv = false;
        if (!line.OzelSigortaBrutu && line.ssk && line.ssk_gun != 'H') Pj.SigortaMuafMat += line.tutar;
        return 0;
    }
    Pj.gayri_safi_kazanc += line.tutar;
    if (!line.OzelSigortaBrutu) Pj.SigortaMuafMat += line.tutar;

    // Where the exemption depends on the value, an allowance for children takes the number of
    // children that count for income tax. This must precede the copy below, which takes over
    // `deger`.
    if (line.GVMuafDegerCarp && line.gv_muaf > 0) {
        switch (line.carpan) {
            case 'C': line.deger = Mas.GV_COCUK_ADEDI; break;
            case 'O': line.deger = Mas.GV_OKUL_ONCESI_COCUK; break;
            case 'I': line.deger = Mas.GV_ILKOKUL_COCUK; break;
            case 'R': line.deger = Mas.GV_ORTA_COCUK; break;
            case 'L': line.deger = Mas.GV_LISE_COCUK; break;
            case 'K': line.deger = Mas.GV_YUKSEK_COCUK; break;
        }
    }
    // Change only a copy of the line: the same inputs may be calculated again, and the exemption limit must not shrink
    // each time.
    Brut2NetTraR exemption = line;
    // An only child who doesn't count for income tax still brings half the exemption: 500 becomes
    // 250.
    if (line.carpan == 'C' && Mas.GV_COCUK_ADEDI == 0 && Mas.cocuk_adedi == 1) exemption.gv_muaf /= 2;
    if (line.carpan == 'V' && !Mas.GV_AILE) exemption.gv_muaf = 0;
    if (exemption.gv_muaf <= 0) return 0;
    const double exempt = AddLineIncomeTaxExemption(Pj, Mas, exemption);
    if (!line.OzelSigortaBrutu) Pj.SigortaMuafMat -= exempt;
    return exempt;
}

void Brut2NetRun::AddDays(const Brut2NetTraR& line, double days, double exempt) {
    const bool earning = line.tip == Earning;
    if (earning && days > 0 && MirvalenFlag("KISACALISMAKAZANCNO") &&
        line.sira_no == TextToIntStrict(MirvalenText("KISACALISMAKAZANCNO"))) {
        // Short-time work is topped up to the daily minimum wage.
        const double daily = DailyAmount(Mas.YilinIlkAsgariUcreti);
        // With a daily minimum of 900, ten days paid with 7,000 come to 700 a day, so the
        // difference is 9,000 - 7,000 = 2,000. The test for `days > 0` above also guards this
        // division.
        if (line.tutar / days < daily) Pj.Kisa_Calisma_Fark = daily * days - line.tutar;
    }

    const bool remote = line.UzaktanCalisma != 'H';
    if (line.ssk_gun == 'H') {
        if (line.nakdi && earning) Pj.top_ek_kazanc += line.tutar;
        if (line.nakdi && !earning) {
            Pj.top_yardim += line.tutar;
            if (line.ssk) Pj.top_ek_yardim += line.tutar;
        }
        if (earning && remote) Pj.UzakCalismaGun += days;
        return;
    }

    if (line.nakdi) (earning ? Pj.normal_kazanc : Pj.top_yardim) += line.tutar;
    if (line.FiiliGuneDahil) Pj.fiili_gun += days;
    if (line.ssk_gun == 'I') {
        Pj.ssk_izin_gun += days;
        Pj.toplam_izin_gun += days;
        // For research on site, leave pay counts here only without an exemption ratio. In a technology zone the ratio
        // is ignored.
        if (line.gv && line.Maden != 'A' && (!Mas.YERINDE_ARGE || Mas.ARGE_MUAF_ORAN == 0))
            IzinGVMatrahi += line.tutar - exempt;
        return;
    }
    Pj.ssk_norm_gun += days;
    if (line.ssk_gun != 'N') Pj.ssk_tatil_gun += days;
    const bool mining = line.Maden != 'H';
    if (mining) Pj.maden_gun += days;
    if (remote) Pj.UzakCalismaGun += days;
    if (remote && mining) Pj.UzakArgeGun += days;
}

// For a deduction the flags work the other way round: one that is off means that the deduction is
// taken before that charge and lowers its base. Bases may fall below zero here; AddCarriedExcess
// later raises them to 0.
void Brut2NetRun::AddDeductionLine(const Brut2NetTraR& line) {
    const bool research = line.Maden == 'A';
    if (!line.ssk && Mas.ssk) {
        Pj.ssk_isci_mat_hes -= line.tutar;
        // The split must follow the base: type 1 lowers the allowances, types 0 and 2 the wage.
        if (k5510M80_ && line.KesintiTipi == 1) {
            Pj.K5510M80_YARDIM_TUTAR -= line.tutar;
            if (research) Pj.K5510M80_ARGE_YARDIM_TUTAR -= line.tutar;
        } else if (k5510M80_ && (line.KesintiTipi == 0 || line.KesintiTipi == 2)) {
            Pj.K5510M80_UCRET_TUTAR -= line.tutar;
        }
    }
    if (!line.gv && Mas.gelir_vergisi) {
        Pj.gayri_safi_kazanc -= line.tutar;
        KesintiGVMuaf += line.tutar;
    }
    if (!line.dv && Mas.damga) {
        Pj.dv_mat_hes -= line.tutar;
        if (research) Pj.arge_dv_mat_hes -= line.tutar;
    }
    if (line.gv_muaf > 0) AddLineIncomeTaxExemption(Pj, Mas, line);
    Pj.top_ozel_kes += line.tutar;
}

// Work is rounded up and leave down, so that a day shared by both counts once: 12.5 and 2.5 days
// become 13 and 2, together 15.
void Brut2NetRun::RoundAndLimitDays() {
    RoundUpWhole(Pj.ssk_norm_gun);
    RoundUpWhole(Pj.maden_gun);
    RoundUpWhole(Pj.UzakCalismaGun);
    RoundUpWhole(Pj.UzakArgeGun);
    RoundDownWhole(Pj.ssk_izin_gun);
    RoundDownWhole(Pj.toplam_izin_gun);
    Pj.toplam_gun = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    // This counts the days of this part alone, as CalculateLeavePartOfWorkerBase needs them.
    // CalculatePremiums later adds those of earlier parts.
    Pj.isci_gun = std::min(Pj.toplam_gun, 30.0);

    LimitToThirtyDays();
    Pj.fiili_gun = std::min<double>(Pj.fiili_gun, calculated_.Days());
    // These limits follow LimitToThirtyDays because it can lower the normal days. `UzakArgeGun`
    // comes last, as it depends on both results before it.
    Pj.maden_gun = std::min(Pj.maden_gun, Pj.ssk_norm_gun);
    Pj.UzakCalismaGun = std::min(Pj.UzakCalismaGun, Pj.ssk_norm_gun + Pj.ssk_izin_gun);
    Pj.UzakArgeGun = std::min({Pj.UzakArgeGun, Pj.maden_gun, Pj.UzakCalismaGun});
}

// A month has at most thirty premium days, and a February worked in full has thirty, too. Days that earlier parts of
// the month have paid count towards them.
void Brut2NetRun::LimitToThirtyDays() {
    Pj.toplam_izin_gun = Pj.ssk_izin_gun + Mas.Dev_izin_gun;
    // After 10 leave days in earlier parts, 25 more are cut to 20.
    if (Pj.toplam_izin_gun > 30) Pj.ssk_izin_gun = 30 - Mas.Dev_izin_gun;
    if (Pj.ssk_norm_gun + Mas.dev_normal_gun > 30) Pj.ssk_norm_gun = 30 - Mas.dev_normal_gun;
    if (Pj.UzakCalismaGun + Mas.dev_uzak_cal_gun > 30) Pj.UzakCalismaGun = 30 - Mas.dev_uzak_cal_gun;

    const bool february = calculated_.month == 2;
    const int wholeMonth = february ? calculated_.Days() : 31;
    if (february) {
        // Mining and remote research days are compared with the normal days before these are
        // raised below. Afterwards, 28 would no longer equal 30 and the mining days would stay at
        // 28.
        if (Pj.maden_gun >= wholeMonth && Pj.maden_gun == Pj.ssk_norm_gun) Pj.maden_gun = 30;
        if (Pj.UzakArgeGun >= wholeMonth && Pj.UzakArgeGun == Pj.ssk_norm_gun) Pj.UzakArgeGun = 30;
        if (Pj.ssk_izin_gun + Mas.Dev_izin_gun >= wholeMonth) Pj.ssk_izin_gun = 30 - Mas.Dev_izin_gun;
        // In a February of 28 days, 8 days after 20 earlier ones complete the month, so this part
        // gets 10.
        if (Pj.ssk_norm_gun + Mas.dev_normal_gun >= wholeMonth) Pj.ssk_norm_gun = 30 - Mas.dev_normal_gun;
        if (Pj.UzakCalismaGun + Mas.dev_uzak_cal_gun >= wholeMonth) Pj.UzakCalismaGun = 30 - Mas.dev_uzak_cal_gun;
    }
    const double all = Pj.ssk_norm_gun + Pj.ssk_izin_gun + Mas.dev_normal_gun + Mas.Dev_izin_gun;
    // Normal days give way to leave: 22 normal and 10 leave days become 20 and 10. Outside
    // February `wholeMonth` is 31, so only the first test matters there. In February this also
    // fills up a month of mixed days: 20 and 8 become 22 and 8.
    if (all > 30 || all >= wholeMonth) Pj.ssk_norm_gun = 30 - Pj.ssk_izin_gun - Mas.dev_normal_gun - Mas.Dev_izin_gun;
}
