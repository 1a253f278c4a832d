// Income tax, stamp tax, net pay and the minimum living allowance.

#include <algorithm>
#include <cmath>

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "platform/runtime/rounding.h"
#include "module/engine/calculation/brut2net_run.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/premium_steps.h"
#include "module/engine/incentives/terkin_hesaplayici.h"
#include "module/common/unchanged_payroll.h"

void Brut2NetRun::ApplyFlightCrewStampTaxExemption() {
    if (Mas.UCUS_GOR) Pj.UCUSGORDVIND = RoundAmount(Amount(*P.Glob, u"UCUSGORDVIND") / 100 * Pj.dv_mat_hes);
    Pj.ToplamDVMuaf = Pj.UCUSGORDVIND;
    Pj.dv_mat_hes = ZeroIfNegative(Pj.dv_mat_hes - Pj.ToplamDVMuaf);
    Pj.arge_dv_mat_hes = ZeroIfNegative(Pj.arge_dv_mat_hes);
}

void Brut2NetRun::CalculateIncomeTax() {
    if (!Mas.gelir_vergisi || Mas.ssk_durum == 'C') return;
    const double ceiling = tavan_ != 0 ? tavan_ : monthCeiling_;
    Pj.gayri_safi_kazanc = TPuantajHesap::DoCalculateGayriSafiKazanc(
        Pj.gayri_safi_kazanc, IzinGVMatrahi, Pj, Mas, ceiling, ArgeSSKMatrahi, IzinSSKMatrahi, BrutArgeGVMatrahi,
        BrutGVMatrahi, untaxedMiningShare_);
    if (Mas.indirim && Mas.ind_dilek) {
        Pj.ozel_indirim = hesap_->OzelIndirim(Pj, P, Mas);
        Pj.sak_indirim =
            std::min(hesap_->SakatlikIndirimi(Pj, P, Mas, closedPartCount_, R.SicilNo), Pj.gayri_safi_kazanc);
        Pj.goc_indirim = hesap_->GocmenIndirimi(Pj, P, Mas);
        if (Mas.sakatlik_drc == 3 && Pj.ssk_norm_gun + Pj.ssk_izin_gun - Pj.maden_gun >= 30)
            Pj.ozel_indirim = RoundHalfAway(Pj.ozel_indirim, 0);
        Pj.top_gv_indirim = hesap_->ToplamGelirVergIndirimi(Pj);
    }
    if (!R.Fark && Mas.UCUS_GOR && Pj.SigortaMuaf == 0) Pj.top_gv_muaf = 0;
    Pj.gv_mat_hes =
        TPuantajHesap::DoCalculateGVMatHes(Mas, Pj, *P.Gelir, Amount(*P.Glob, u"UCUSGORGVIND") / 100, Pj.UCUSGORGVIND);
    if (Mas.UCUS_GOR) Pj.top_gv_muaf = Pj.UCUSGORGVIND + Pj.SigortaMuaf;

    ApplyRndStep(Pj, Mas,
                 {.IzinSSKMatrahi = IzinSSKMatrahi,
                  .ArgeSSKMatrahi = ArgeSSKMatrahi,
                  .SSKTavan = ceiling,
                  .KesintiGVMuaf = KesintiGVMuaf,
                  .IzinGVMatrahi = IzinGVMatrahi,
                  .BrutArgeGVMatrahi = BrutArgeGVMatrahi,
                  .BrutGVMatrahi = BrutGVMatrahi});
    if (Pj.gv_mat_hes <= 0) {
        Pj.gv_mat_hes = 0;
        return;
    }
    CalculateMinimumWageExemption();
    CalculateIncomeTaxOfMonth();
}

void Brut2NetRun::CalculateMinimumWageExemption() {
    const bool applies =
        lastClosedPart_.hasMinimumWageExemption || (closedPartCount_ >= 1 && openPart_.hasMinimumWageExemption);
    if (Text(*P.Glob, u"ASGUCRGV_MUAF") != u"E" || !applies) return;
    if (R.Fark)
        // The minimum wage's tax base of the months before. In a month that was paid in parts, the rows of later parts
        // also include the earlier ones, so the smallest value is the right one.
        Mas.ASGKUMGV_MAT = Pj.ASGKUMGV_MAT =
            RowsOf(R.SicilNo, Sql(u"SELECT MIN(ASGKUMGV_MAT), SICILNO FROM SICILAY WHERE ISYERI = %1 AND SICILNO = %2 "
                                  "AND YIL = %3 AND AY = %4 GROUP BY SICILNO",
                                  Text(*P.KodPrm, u"ISYERI"), R.SicilNo, calculated_.year, calculated_.month))
                .Number();
    Pj.ASGUCRGV_MAT = hesap_->AsgariUcretGVMatrahi(*P.Glob);
    const double exemption =
        hesap_->AsgariUcretGVergiIndirimi(P, Pj.ASGUCRGV_MAT, Mas.ASGKUMGV_MAT, closedPartCount_, R.SicilNo, R.Fark);
    Pj.ASGUCRGV_IND = ZeroIfNegative(exemption - Pj.ASGGV_IND);
    if (R.Fark) return;
    if (hesap_->AsgariUcretAyiciMatrah(*P.Sirket, closedPartCount_, R.SicilNo, false)) Pj.ASGUCRGV_MAT = 0;
    Pj.ASGKUMGV_MAT += Pj.ASGUCRGV_MAT;
}

// Returns the income tax that the minimum wage's exemption has saved so far, which the withheld tax `gv_kum` lacks. It
// is at least what closed months have recorded, and at most what the law grants for the year so far. Earlier employers,
// parts of this month and difference payrolls have recorded nothing.
double Brut2NetRun::TaxExemptedUntilNow() const {
    if (Mas.gv_mat <= 0) return 0;
    const double notWithheld = TPuantajHesap::GelirVergisiHesapla(0, Mas.gv_mat, *P.Gelir) - Mas.gv_kum;
    // Tax arrears are settled by the current month, so a difference payroll counts all tax that wasn't withheld as
    // exempt.
    if (R.Fark) return Text(*P.Glob, u"ASGUCRGV_MUAF") == u"E" ? ZeroIfNegative(notWithheld) : 0;

    const double recorded = hesap_->ToplamAsgUcrIndirimi(*P.Sirket, R.SicilNo);
    const double granted =
        std::max(recorded, TPuantajHesap::GelirVergisiHesapla(0, Mas.ASGKUMGV_MAT, *P.Gelir) + Pj.ASGGV_IND);
    if (granted <= 0) return 0;
    // Each month rounds its tax and its exemption, so a difference of up to a cent a month is no arrears.
    const double earlier = std::clamp(notWithheld, recorded, granted);
    return std::fabs(notWithheld - earlier) <= 0.01 * current_.month ? notWithheld : earlier;
}

void Brut2NetRun::CalculateIncomeTaxOfMonth() {
    const TDataSet& Gelir = *P.Gelir;
    const char method = Letter(*P.KodPrm, u"VESMARGV", ' ');
    const double dueForYear =
        TPuantajHesap::GelirVergisiHesapla(0, Mas.gv_mat + Pj.gv_mat_hes, Gelir) - TaxExemptedUntilNow();

    Pj.gv_tut = TPuantajHesap::GelirVergisiHesapla(Mas.gv_mat, Pj.gv_mat_hes, Gelir);
    if (Mas.ssk_durum == 'Y') Pj.gv_tut += Amount(*P.Glob, u"SSDF") * Pj.gv_tut / 100;
    // The cumulative method withholds the year's tax less what was withheld before, unless that exceeds the month's tax
    // base.
    if (method == 'E' && dueForYear - Mas.gv_kum <= Pj.gv_mat_hes) Pj.gv_tut = dueForYear - Mas.gv_kum;
    if (method == 'H' || method == 'E') {
        Pj.ASGUCRGV_IND = std::min(Pj.ASGUCRGV_IND, ZeroIfNegative(Pj.gv_tut));
        Pj.gv_tut -= Pj.ASGUCRGV_IND;
    }

    // The next month starts from gv_kum + gv_tut - gv_fark_tut, so gv_fark_tut is calculated from the tax that is
    // really withheld.
    if (IsVersionAtLeast502()) {
        Pj.olmali_gv_kum = ZeroIfNegative(dueForYear - Pj.ASGUCRGV_IND);
        if (Pj.olmali_gv_kum != Pj.gv_tut) Pj.gv_fark_tut = Mas.gv_kum + Pj.gv_tut - Pj.olmali_gv_kum;
    }
    if (Mas.ssk_durum != 'E') Pj.gv_tut = RoundAmount(Pj.gv_tut);
}

void Brut2NetRun::CalculateStampTax() {
    Pj.ssdftut = 0;
    if (!Mas.damga) return;
    const bool applies =
        lastClosedPart_.hasMinimumWageExemption || (closedPartCount_ >= 1 && openPart_.hasMinimumWageExemption);
    if (Text(*P.Glob, u"ASGUCRDV_MUAF") == u"E" && applies && Pj.dv_mat_hes > 0) {
        Pj.ASGUCRDV_MAT = hesap_->AsgariUcretDVMatrahi(*P.Glob);
        const double exemption =
            hesap_->AsgariUcretDVergiIndirimi(P, Pj.ASGUCRDV_MAT, closedPartCount_, R.SicilNo, R.Fark);
        if (hesap_->AsgariUcretAyiciMatrah(*P.Sirket, closedPartCount_, R.SicilNo, true)) Pj.ASGUCRDV_MAT = 0;
        Pj.ASGUCRDV_IND = ZeroIfNegative(exemption - Pj.ASGDV_IND);
    }
    Pj.dv_tut = Amount(*P.Glob, u"DAMGA") * Pj.dv_mat_hes / 1000;
    if (Mas.ssk_durum != 'E') Pj.dv_tut = RoundAmount(Pj.dv_tut);
    if (Pj.dv_tut > 0 && Pj.ASGUCRDV_IND > 0) {
        Pj.ASGUCRDV_IND = std::min(Pj.ASGUCRDV_IND, Pj.dv_tut);
        Pj.dv_tut -= Pj.ASGUCRDV_IND;
    }
}

void Brut2NetRun::CalculateNetPay() {
    Pj.top_kazanc = Pj.normal_kazanc + Pj.top_ek_kazanc + Pj.top_yardim;
    Pj.top_yasal_kes = Pj.ssk_isci + Pj.gv_tut + Pj.dv_tut;
    Pj.istihkak = Pj.brut - Pj.top_yasal_kes;
    Pj.net_ucret = RoundAmount(Pj.istihkak - Pj.top_ozel_kes - hesap_->DoGetTersBakiye(Mas, closedPartCount_));
}

void Brut2NetRun::CalculateAllowance() {
    if (!IsAllowancePeriod(calculated_.year, calculated_.month, *P.Glob)) return;
    Pj.IadeTut = hesap_->IadeTutariHesapla(Mas.fattut, Mas.ozelindmat, Mas.ozelindgv, P, R.SicilNo, Mas);
    if (Count(*P.Sirket, u"HESAPLANACAK") == 1 && !R.Fark) {
        if (MirvalenFlag("AGIDENONCEARGEGVTERKINDUSULSUN")) {
            const TTerkin research =
                TTerkinHesaplayici(R.SicilNo, isyeri_, Pj, Mas, P, current_.year, current_.month, R.Fark)
                    .Kanun5746GvTerkinDegerleriniHesapla();
            Pj.vi_mat = hesap_->Kanun5746AsgariGecimIndirimiHesapla(R.SicilNo, Pj, P, Mas, closedPartCount_, research);
        } else {
            Pj.vi_mat = hesap_->AsgariGecimIndirimiHesapla(R.SicilNo, Pj, P, Mas, closedPartCount_);
            if (Mas.ssk && !lastClosedPart_.hasAgreedNet)
                Pj.vi_mat +=
                    hesap_->IlaveAsgariGecimIndirimiHesapla(R.SicilNo, Pj, P, Mas, current_.year, current_.month,
                                                            closedPartCount_, lastClosedPart_.isMinimumWageEarner);
        }
    }
    if (Text(*P.Glob, u"OZIND_DAMGA") == u"E" && current_.year < 2005)
        Pj.vidvtut = RoundAmount(Amount(*P.Glob, u"OZIND_DAMGA_ORAN") * Pj.vi_mat / 1000);
    Pj.net_ucret += Pj.vi_mat - Pj.vidvtut;
}
