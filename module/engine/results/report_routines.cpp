/*
 * Passes refund and minimum wage questions to an engine object made for that one call, works out
 * income tax with the caller's engine object, and splits a calculated month into leave and the
 * rest. The split changes the record in place, so callers save its fields, reduce it to one part,
 * restore it and then reduce it to the other. Nothing is kept here between calls.
 */
#include "module/engine/results/report_routines.h"

#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"

double CalculateTaxRefund(const PayrollParameters& P, const RefundReceipts& Receipts, const QString& SicilNo, int Yil,
                          int Ay) {
    return TNormalPuantajHesap(Yil, Ay).IadeTutariHesapla(Receipts.FaturaTutari, Receipts.OzelIndirimMatrahi,
                                                          Receipts.OzelIndirimGV, P, SicilNo);
}

double CalculateTaxRefundForPeriod(const PayrollParameters& P, const RefundReceipts& Receipts, const QString& SicilNo) {
    // Year and month are read from the company row, so `P.Sirket` must be set.
    return CalculateTaxRefund(P, Receipts, SicilNo, Count(*P.Sirket, u"SIMDIKIYIL"), Count(*P.Sirket, u"SIMDIKIAY"));
}

double GetFirstMinimumWageOfYear(const QString& Isyeri, int Yil, int Ay) {
    return TNormalPuantajHesap(Yil, Ay).YilinIlkAsgariUcretDegeri(Isyeri);
}

double CalculateIncomeTaxOnBase(const TPuantajHesap& Hesap, bool Cumulative, const TDataSet& Gelir, double PriorBase,
                                double MonthBase) {
    if (MonthBase <= 0) return 0;
    double tax = Hesap.GelirVergisiHesapla(PriorBase, MonthBase, Gelir);
    if (Cumulative) {
        // With a prior base of 1000 and a month of 500, this is the tax on 1500 less the tax on
        // 1000. A difference above the month's own base isn't accepted; the tax calculated
        // directly then stays.
        const double difference =
            Hesap.GelirVergisiHesapla(0, PriorBase + MonthBase, Gelir) - Hesap.GelirVergisiHesapla(0, PriorBase, Gelir);
        if (difference <= MonthBase) tax = difference;
    }
    return RoundAmount(tax);
}

void KeepLeavePartOnly(puantaj_record& Pj) {
    Pj.ssk_norm_gun = 0;
    Pj.ssk_isci_mat_hes = Pj.ssk_isci_ucret_hes = Pj.ssk_isci_izin_hes;
    Pj.ssk_isvr_mat_hes = Pj.ssk_isvr_ucret_hes = Pj.ssk_isvr_izin_hes;
    Pj.maden_isci_hes = Pj.maden_isvr_hes = Pj.maden_isci = Pj.maden_isvr = Pj.maden_gun = 0;
    Pj.UzakCalismaGun = Pj.UzakArgeGun = 0;
}

void RemoveLeavePart(puantaj_record& Pj) {
    Pj.ssk_izin_gun = 0;
    // Of a base of 3000 with 500 for leave, 2500 remain here and KeepLeavePartOnly leaves 500, so
    // both parts add up to the whole.
    Pj.ssk_isci_mat_hes -= Pj.ssk_isci_izin_hes;
    Pj.ssk_isci_ucret_hes -= Pj.ssk_isci_izin_hes;
    Pj.ssk_isvr_mat_hes -= Pj.ssk_isvr_izin_hes;
    Pj.ssk_isvr_ucret_hes -= Pj.ssk_isvr_izin_hes;
    // Cleared last, because the subtractions above read these amounts.
    Pj.ssk_isci_izin_hes = Pj.ssk_isvr_izin_hes = 0;
}

void SaveDayAndBaseFields(const puantaj_record& Pj, puantaj_record& Saved) { RestoreDayAndBaseFields(Saved, Pj); }

void RestoreDayAndBaseFields(puantaj_record& Pj, const puantaj_record& Saved) {
    // Must name each field that KeepLeavePartOnly or RemoveLeavePart changes; one left out would
    // stay reduced after restoring.
    for (const auto field :
         {&puantaj_record::ssk_norm_gun, &puantaj_record::ssk_izin_gun, &puantaj_record::ssk_isci_mat_hes,
          &puantaj_record::ssk_isci_izin_hes, &puantaj_record::ssk_isci_ucret_hes, &puantaj_record::ssk_isvr_mat_hes,
          &puantaj_record::ssk_isvr_izin_hes, &puantaj_record::ssk_isvr_ucret_hes, &puantaj_record::maden_isci_hes,
          &puantaj_record::maden_isci, &puantaj_record::maden_isvr_hes, &puantaj_record::maden_isvr,
          &puantaj_record::maden_gun, &puantaj_record::UzakCalismaGun, &puantaj_record::UzakArgeGun})
        Pj.*field = Saved.*field;
}
