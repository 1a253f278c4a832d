#pragma once

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"

class TDataSet;

// Law 5510, article 80: allowances and bonuses that exceed a month's premium ceiling are carried to the next two
// months, where they bear premiums as far as the ceiling leaves room. Each month's wages come first, then its own
// allowances, then what was carried from two months before, then from one month before.
class TK5510M80 {
public:
    // The employee and the month whose carried amounts this object reads or writes.
    QString Isyeri;
    QString SicilNo;
    int Yil = 0;  // in a difference payroll, the month that it corrects
    int Ay = 0;
    int SimdikiYil = 0;
    int SimdikiAy = 0;
    int ReferansYil = 0;  // the month whose excess is carried
    int ReferansAy = 0;
    double Tutar = 0;
    double NetTutar = 0;
    double ArgeTutar = 0;

    // --- Start dates and settings ---

    static bool DoGetIsVersionOK(int SimdikiYil, int SimdikiAy);
    static bool DoGetIsVersionOK();  // for the company's current month
    static bool DoGetIsK5510M80After062010(int SimdikiYil, int SimdikiAy);
    static bool DoGetEkKazanclarGuneGoreDagitilsin(const TDataSet& KodPrm);
    static bool DoGetParamSarkanTutarlarNeteEklenmesin(const TDataSet& KodPrm);
    static double DoGetNetYardimBrutTutar(double Tutar, char SarkanTipi, const TDataSet& KodPrm);

    // --- Amounts carried over from the two months before ---

    void DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(Brut2NetMasR& Mas, bool Fark) const;
    static void DoUpdatePJWithPrevious2MonthsSarkanAmounts(puantaj_record& Pj, const Brut2NetMasR& Mas);
    static double DoGetPrevious2MonthsTotalSarkanValue(const Brut2NetMasR& Mas);
    static double DoGetPrevious2MonthsTotalNetSarkanValues(const Brut2NetMasR& Mas);
    static double DoGetOncekiAyIciSarkanUcretValue(const Brut2NetMasR& Mas);
    static double DoGetOncekiAyIciSarkanYardimValue(const Brut2NetMasR& Mas) { return Mas.DEV_K5510M80_SARKAN; }
    static void DoUpdateIsciMatHesWithOncekiAyIciSarkanYardimVeUcretDegerleri(puantaj_record& Pj,
                                                                              const Brut2NetMasR& Mas);

    // --- Splitting the month's bases and using the carried amounts ---

    static void DoEkKazanclariDagit(puantaj_record& Pj, const TDataSet& KodPrm);
    static void DoUpdatePJWithIsverenUcretAndIkramiyeValues(puantaj_record& Pj, const Brut2NetMasR& Mas);
    static void DoUpdatePJWithIsciUcretAndIkramiyeValues(puantaj_record& Pj, const Brut2NetMasR& Mas);
    static void DoUcretTavanFarkiniYardimTutarlarindanEksilt(puantaj_record& Pj, const Brut2NetMasR& Mas);
    static void DOUcretTavanFarkiniYardimTutarlarinaEkle(puantaj_record& Pj, const Brut2NetMasR& Mas);
    static void DoZeroKullanilanTutarlar(puantaj_record& Pj);
    static double DoGetSarkanAmount(const puantaj_record& Pj, bool Fark);
    static double DoGetNetSarkanAmount(const puantaj_record& Pj, bool Fark);
    static double DoGetArgeSarkanAmount(const puantaj_record& Pj, bool Fark);

    // --- Mining (and research) part of the bases ---

    // `SicilAy` is the SICILAY row with the days and wages of earlier parts of the month. A difference payroll doesn't
    // read it.
    static double DoGetMadenUcret(double UcretTutar, const puantaj_record& Pj, const TDataSet& SicilAy,
                                  const TDataSet& KodPrm, bool Fark);
    static double DoGetMadenUcret(double UcretTutar, const puantaj_record& Pj, const Brut2NetMasR& Mas,
                                  const TDataSet& KodPrm);
    static double DoGetMadenIkramiye(double IkramiyeTutar, const puantaj_record& Pj, const Brut2NetMasR& Mas,
                                     const TDataSet& KodPrm, double& YuvFark);
    static double DoCalculateMadenIsciHes(const puantaj_record& Pj, const Brut2NetMasR& Mas, double BrutArgeSSKMatrahi,
                                          double IzinSSKMatrahi, double SSKTavan, const TDataSet& KodPrm, bool Fark,
                                          double& YuvFark);
    static double DoCalculateMadenIsvrHes(const puantaj_record& Pj, const Brut2NetMasR& Mas, double BrutArgeSSKMatrahi,
                                          double IzinSSKMatrahi, double SSKTavan, const TDataSet& KodPrm, bool Fark,
                                          double& YuvFark);
    static double DoCalculateAyIciDahilDigerHesTavanFazlasi(const puantaj_record& Pj, const Brut2NetMasR& Mas,
                                                            double SSKTavan, double YuvFark);

    // --- The tables of carried amounts ---

    QString DoGetSQLInsertIntoTable() const;
    QString DoGetSQLDeleteFromTable() const;
    QString DoGetSQLInsertFarkSarkanIntoTable() const;
    QString DoGetSQLDeleteFarkSarkanFromTable() const;
    QString DoGetSQLDeleteFarkSarkanFromTableForDevir() const;
    void DoInsertIntoTable() const;
    void DoDeleteFromTable() const;

    // --- What payslips and reports print ---
    // In these names Devreden means carried in, Sarf used, Kalan left over, BirAyOnce from one month before and
    // IkiAyOnce from two months before. `Dev…` is what earlier parts of the month used. In a normal payroll that isn't
    // paid in parts, the AyIci functions return 0.

    static double DoGetIkiAyOnceDevredenAyIciDiger(const puantaj_record& Pj, bool Fark, const TDataSet& Sirket);
    static double DoGetIkiAyOnceDevredenDiger(const puantaj_record& Pj, double Dev_IkiAyOnceden_Sarf);
    static double DoGetBirAyOnceDevredenAyIciDiger(const puantaj_record& Pj, bool Fark, const TDataSet& Sirket);
    static double DoGetBirAyOnceDevredenDiger(const puantaj_record& Pj, double Dev_BirAyOnceden_Sarf);
    static double DoGetIkiAyOnceSarfAyIciDiger(double Dev_IkiAyOnceden_Sarf) { return Dev_IkiAyOnceden_Sarf; }
    static double DoGetIkiAyOnceSarfDiger(const puantaj_record& Pj);
    static double DoGetIkiAyOnceSarfToplam(const puantaj_record& Pj, double Dev_IkiAyOnceden_Sarf);
    static double DoGetBirAyOnceSarfAyIciDiger(double Dev_BirAyOnceden_Sarf) { return Dev_BirAyOnceden_Sarf; }
    static double DoGetBirAyOnceSarfDiger(const puantaj_record& Pj);
    static double DoGetBirAyOnceSarfToplam(const puantaj_record& Pj, double Dev_BirAyOnceden_Sarf);
    static double DoGetIkiAyOnceKalanAyIciDiger(const puantaj_record& Pj, bool Fark, double Dev_IkiAyOnceden_Sarf,
                                                const TDataSet& Sirket);
    static double DoGetIkiAyOnceKalanDiger(const puantaj_record& Pj, double Dev_IkiAyOnceden_Sarf);
    static double DoGetIkiAyOnceKalanToplam(const puantaj_record& Pj, double Dev_IkiAyOnceden_Sarf);
    static double DoGetBirAyOnceKalanAyIciDiger(const puantaj_record& Pj, bool Fark, double Dev_BirAyOnceden_Sarf,
                                                const TDataSet& Sirket);
    static double DoGetBirAyOnceKalanDiger(const puantaj_record& Pj, double Dev_BirAyOnceden_Sarf);
    static double DoGetBirAyOnceKalanToplam(const puantaj_record& Pj, double Dev_BirAyOnceden_Sarf);
    static double DoGetKalanAyIciDiger(double Dev_Sarkan) { return Dev_Sarkan; }
    static double DoGetKalanDiger(const puantaj_record& Pj) { return Pj.K5510M80_SARKAN_TUTAR; }
    static double DoGetKalanToplam(const puantaj_record& Pj, double Dev_Sarkan) {
        return Dev_Sarkan + Pj.K5510M80_SARKAN_TUTAR;
    }

private:
    QString CarriedAmountsSql(bool fark) const;
};
