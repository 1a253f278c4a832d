/*
 * Works out which share of an employee's days, premium bases and income tax base falls on
 * research, and the amounts that follow from it. Shares are percentages from days or from amounts,
 * and leave counts as research only for someone who did nothing but research. The functions return
 * their results without storing them, so the caller must have filled the fields of the record that
 * they read.
 */
#include "module/engine/incentives/arge.h"

#include <algorithm>

#include "framework/foundation/settings.h"
#include "framework/foundation/versions.h"
#include "module/common/payroll_settings.h"

namespace {

// The part of `premium` that falls on research. Rounding down can make the employer's base 0; then the worker's is
// used.
double ResearchPartOf(double premium, const puantaj_record& Pj) {
    const double base = Pj.ssk_isvr_mat_hes > 0 ? Pj.ssk_isvr_mat_hes : Pj.ssk_isci_mat_hes;
    return premium <= 0 || base <= 0 ? 0 : premium * Pj.arge_ssk_mat / base;
}

}  // namespace

bool TArge::DoGetIsVersionOK() { return IsApprovedVersionAtLeast(4, 0, 13); }

// Leave stands on both sides, so the test is whether research days equal normal days, together
// with the month's earlier parts. Rounding keeps tiny differences between fractional days from
// deciding it.
bool TArge::DoGetIsFullTimeArge(const puantaj_record& Pj, const Brut2NetMasR& Mas) {
    const double research = Pj.maden_gun + Mas.dev_maden_gun;
    const double leave = Pj.ssk_izin_gun + Mas.Dev_izin_gun;
    const double all = leave + Pj.ssk_norm_gun + Mas.dev_normal_gun;
    return Pj.Arge && RoundAmount(research + leave) == RoundAmount(all);
}

// With 11 research days, 22 normal days and 8 of leave, the result is 11 / 30, about 36.67. With
// 22 research days the leave joins in, and it is 100.
double TArge::DoCalculateArgeCalismaOraniByGun(const puantaj_record& Pj, const Brut2NetMasR& Mas) {
    const double days = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    if (days <= 0 || !Pj.Arge) return 0;
    return (Pj.maden_gun + (DoGetIsFullTimeArge(Pj, Mas) ? Pj.ssk_izin_gun : 0)) / days * 100;
}

// Research can fill only its share by days of the premium ceiling: at 50 percent and a ceiling of
// 10000, a base of 7000 is cut to 5000.
double TArge::DoCalculateArgeSSKMat(const puantaj_record& Pj, double BrutArgeSSKMatrahi, double IzinSSKMatrahi,
                                    double SSKTavan, const Brut2NetMasR& Mas) {
    const double base = BrutArgeSSKMatrahi + (DoGetIsFullTimeArge(Pj, Mas) ? IzinSSKMatrahi : 0);
    return std::min(DoCalculateArgeCalismaOraniByGun(Pj, Mas) / 100 * SSKTavan, base);
}

double TArge::DoCalculateArgeSSKOrani(const Brut2NetMasR& Mas, const puantaj_record& Pj, double BrutSSKMatrahi,
                                      double BrutArgeSSKMatrahi, double IzinSSKMatrahi, double SSKTavan) {
    if (BrutSSKMatrahi <= 0) return 0;
    // Amounts used from the two previous months raise the research base before it is capped, but
    // not the total that it is divided by.
    const double carried =
        Pj.K5510M80_ARGE_BIRONCEKIAY_KULLANILAN_TUTAR + Pj.K5510M80_ARGE_IKIONCEKIAY_KULLANILAN_TUTAR;
    return DoCalculateArgeSSKMat(Pj, BrutArgeSSKMatrahi + carried, IzinSSKMatrahi, SSKTavan, Mas) / BrutSSKMatrahi *
           100;
}

double TArge::DoCalculateBrutArgeGVMatrahi(const puantaj_record& Pj, double BrutArgeGVMatrahi, double IzinGVMatrahi,
                                           const Brut2NetMasR& Mas) {
    return BrutArgeGVMatrahi + (DoGetIsFullTimeArge(Pj, Mas) ? IzinGVMatrahi : 0);
}

double TArge::DoCalculateArgeCalismaOrani(const Brut2NetMasR& Mas, const puantaj_record& Pj, double BrutGVMatrahi,
                                          double BrutArgeGVMatrahi, double IzinGVMatrahi, double SSKTavan) {
    const double days = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    // At the premium ceiling the amounts no longer show the share of research, so it is calculated from the days.
    if (Pj.ssk_isvr_mat_hes >= SSKTavan && days > 0 && !Mas.YERINDE_ARGE)
        return DoCalculateArgeCalismaOraniByGun(Pj, Mas);
    if (BrutGVMatrahi <= 0) return 0;
    return DoCalculateBrutArgeGVMatrahi(Pj, BrutArgeGVMatrahi, IzinGVMatrahi, Mas) / BrutGVMatrahi * 100;
}

// The percentage of the tax base that stays taxable. If 50 percent is research and 80 percent of
// that is exempt, it is (0.2 * 0.5 + 0.5) * 100 = 60.
double TArge::DoCalculateArgeKatsayiOrani(const puantaj_record& Pj) {
    const double exempt = Pj.arge_muaf_oran / 100;
    const double research = Pj.arge_calisma_oran / 100;
    return ((1 - exempt) * research + (1 - research)) * 100;
}

double TArge::DoCalculateArgeIstisnaMatHes(const puantaj_record& Pj) {
    return Pj.arge_calisma_oran / 100 * Pj.gv_mat_hes * (Pj.arge_muaf_oran / 100);
}

double TArge::DoCalculateArgeSSKIsci(const puantaj_record& Pj) { return ResearchPartOf(Pj.ssk_isci, Pj); }

double TArge::DoCalculateArgeSSKIsvr(const puantaj_record& Pj) { return ResearchPartOf(Pj.ssk_isvr, Pj); }

double TArge::DoCalculateArgeGVMatHes(const puantaj_record& Pj, double ArgeSSKMatrahi, double BrutArgeGVMatrahi,
                                      double BrutGVMatrahi, double IzinGVMatrahi, double KesintiGVMuaf, double SSKTavan,
                                      const Brut2NetMasR& Mas) {
    double base = BrutArgeGVMatrahi;
    // With this setting on, the base is returned without adding leave or deducting the premium and
    // the exemption.
    if (!MirvalenFlag("GVDENSSKDUSME")) {
        // If the tax base exceeds the premium base, the research share of the worker's whole
        // premium is deducted; otherwise the research premium already stored in the record is.
        const double premium =
            BrutArgeGVMatrahi > ArgeSSKMatrahi
                ? DoCalculateArgeCalismaOrani(Mas, Pj, BrutGVMatrahi, BrutArgeGVMatrahi, IzinGVMatrahi, SSKTavan) /
                      100 * Pj.ssk_isci
                : Pj.arge_ssk_isci;
        base = DoCalculateBrutArgeGVMatrahi(Pj, BrutArgeGVMatrahi, IzinGVMatrahi, Mas) - premium;
        // The exemption is deducted only when the base covers it: with 200 exempt, 3000 becomes
        // 2800, while 150 stays 150.
        if (base >= KesintiGVMuaf) base -= KesintiGVMuaf;
    }
    return std::max(0.0, base);
}

double TArge::DoCalculateArgeBrut(const puantaj_record& Pj, double ArgeBrut, double IzinSSKMatrahi,
                                  const Brut2NetMasR& Mas) {
    return ArgeBrut + (DoGetIsFullTimeArge(Pj, Mas) ? IzinSSKMatrahi : 0);
}
