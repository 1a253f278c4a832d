#pragma once

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"

// Research and development (law 5746): part of the pay is exempt from taxes, and the state waives part of the premium.
// The research part of a month is stored in the record's mining fields: maden_gun holds its days, maden_isvr_hes and
// maden_isci_hes its premium bases. Payroll lines whose Maden letter is "A" count as research. Percentages are 0 to
// 100.
class TArge {
public:
    static bool DoGetIsVersionOK();
    static bool DoGetIsSystemApplicable() { return DoGetIsVersionOK(); }
    // Whether all days of the month except leave are research days. Leave then counts as research, too.
    static bool DoGetIsFullTimeArge(const puantaj_record& Pj, const Brut2NetMasR& Mas);

    static double DoControlGVMatHes(const puantaj_record& Pj) { return Pj.gv_mat_hes < 0 ? 0 : Pj.gv_mat_hes; }
    static double DoControlASGUCRGVMatHes(const puantaj_record& Pj) {
        return Pj.ASGUCRGV_MAT < 0 ? 0 : Pj.ASGUCRGV_MAT;
    }

    static double DoCalculateArgeCalismaOraniByGun(const puantaj_record& Pj, const Brut2NetMasR& Mas);
    static double DoCalculateArgeSSKMat(const puantaj_record& Pj, double BrutArgeSSKMatrahi, double IzinSSKMatrahi,
                                        double SSKTavan, const Brut2NetMasR& Mas);
    static double DoCalculateArgeSSKOrani(const Brut2NetMasR& Mas, const puantaj_record& Pj, double BrutSSKMatrahi,
                                          double BrutArgeSSKMatrahi, double IzinSSKMatrahi, double SSKTavan);
    static double DoCalculateBrutArgeGVMatrahi(const puantaj_record& Pj, double BrutArgeGVMatrahi, double IzinGVMatrahi,
                                               const Brut2NetMasR& Mas);
    static double DoCalculateArgeCalismaOrani(const Brut2NetMasR& Mas, const puantaj_record& Pj, double BrutGVMatrahi,
                                              double BrutArgeGVMatrahi, double IzinGVMatrahi, double SSKTavan);
    static double DoCalculateArgeMuafOrani(const Brut2NetMasR& Mas) { return Mas.ARGE_MUAF_ORAN; }
    // The share of the income-tax base that stays taxable.
    static double DoCalculateArgeKatsayiOrani(const puantaj_record& Pj);
    static double DoCalculateArgeIstisnaMatHes(const puantaj_record& Pj);
    static double DoCalculateArgeSSKIsci(const puantaj_record& Pj);
    static double DoCalculateArgeSSKIsvr(const puantaj_record& Pj);
    static double DoCalculateArgeGVMatHes(const puantaj_record& Pj, double ArgeSSKMatrahi, double BrutArgeGVMatrahi,
                                          double BrutGVMatrahi, double IzinGVMatrahi, double KesintiGVMuaf,
                                          double SSKTavan, const Brut2NetMasR& Mas);
    static double DoCalculateArgeBrut(const puantaj_record& Pj, double ArgeBrut, double IzinSSKMatrahi,
                                      const Brut2NetMasR& Mas);
};
