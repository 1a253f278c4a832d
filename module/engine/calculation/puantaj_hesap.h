#pragma once

#include <memory>

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"

class TXQuery;
struct TTerkin;

// Payroll rules that depend on the year and month: cumulative bases, income tax, monthly deductions, premium floor and
// ceiling, the minimum wage's exemption, the living allowance. An object is made for one month and serves any number of
// its employees.
class TPuantajHesap {
public:
    TPuantajHesap(int Yil, int Ay);
    virtual ~TPuantajHesap();

    // --- Income tax ---

    // Returns the unrounded income tax on `GVMatrahHesabi` when the year has already taxed a base of `GVMatrahi`.
    static double GelirVergisiHesapla(double GVMatrahi, double GVMatrahHesabi, const TDataSet& Gelir);
    static double OranaGoreTutarBul(double Tutar, double Oran) { return Oran / 100 * Tutar; }
    static double TerkineGoreTutarHesapla(double Tutar, double TerkinOran) {
        return OranaGoreTutarBul(Tutar, TerkinOran);
    }

    // Returns the month's earnings that are subject to income tax, after the worker's premium. `UntaxedMiningShare` is
    // the share of the premium base that was earned underground free of tax.
    static double DoCalculateGayriSafiKazanc(double GVDahilToplamMatrah, double IzinGVMatrahi, const puantaj_record& Pj,
                                             const Brut2NetMasR& Mas, double SSKTavan, double ArgeSSKMatrahi,
                                             double IzinSSKMatrahi, double BrutArgeGVMatrahi, double BrutGVMatrahi,
                                             double UntaxedMiningShare);
    // Returns the month's income-tax base. `UcusGVInd` receives the part of it that is exempt for flight crew.
    static double DoCalculateGVMatHes(const Brut2NetMasR& Mas, const puantaj_record& Pj, const TDataSet& Gelir,
                                      double UcusGorGvOran, double& UcusGVInd);

    virtual bool GetFarkHesapEnabled() const { return false; }
    // These three return the year's sums, including this month. `SicilAyOtr` is the employee-month's row, which has the
    // sums of the months before.
    virtual double KumuleGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const = 0;
    virtual double KumASGUCRGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const = 0;
    virtual double KumuleGelirVergisi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const = 0;

    // --- Monthly deductions from the income-tax base ---

    virtual double OzelIndirim(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas) = 0;
    virtual double SakatlikIndirimi(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas,
                                    int SimdikiAyIci, const QString& SicilNo) = 0;
    virtual double GocmenIndirimi(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas) = 0;
    double ToplamGelirVergIndirimi(const puantaj_record& Pj) const {
        return Pj.ozel_indirim + Pj.sak_indirim + Pj.goc_indirim;
    }
    virtual double DoGetTersBakiye(const Brut2NetMasR& Mas, int SimdikiAyIci) const = 0;

    // --- Exemption of the minimum wage ---

    double AsgariUcretGVMatrahi(const TDataSet& Glob) const;
    double AsgariUcretDVMatrahi(const TDataSet& Glob) const;
    double AsgariUcretGVergiIndirimi(const PayrollParameters& P, double Matrah, double KumuleMatrah, int SimdikiAyIci,
                                     const QString& SicilNo, bool Fark);
    double AsgariUcretDVergiIndirimi(const PayrollParameters& P, double Matrah, int SimdikiAyIci,
                                     const QString& SicilNo, bool Fark);
    // Whether an earlier part of the month has already used the minimum wage's exempt base: that of stamp tax with
    // `Damga`, otherwise that of income tax.
    bool AsgariUcretAyiciMatrah(const TDataSet& Sirket, int SimdikiAyIci, const QString& SicilNo, bool Damga);
    // The part of the minimum wage's income-tax exemption that the year's earlier months have used.
    double ToplamAsgUcrIndirimi(const TDataSet& Sirket, const QString& SicilNo);

    // --- Minimum living allowance and refund ---

    double AsgariGecimIndirimOraniBul(const Brut2NetMasR& Mas, const TDataSet& Glob) const;
    double AsgariGecimIndirimOraniBul(const QString& SicilNo, const TDataSet& Sirket);
    double AsgariGecimIndirimUstLimit(const Brut2NetMasR& Mas, double SSKOran, const TDataSet& Gelir) const;
    double AsgariGecimIndirimiHesapla(const QString& SicilNo, const puantaj_record& Pj, const PayrollParameters& P,
                                      const Brut2NetMasR& Mas, int SimdikiAyIci);
    double Kanun5746AsgariGecimIndirimiHesapla(const QString& SicilNo, const puantaj_record& Pj,
                                               const PayrollParameters& P, const Brut2NetMasR& Mas, int SimdikiAyIci,
                                               const TTerkin& Kanun5746GvTerkin);
    // Returns the additional allowance that lifts a net pay to the year's first net minimum wage.
    virtual double IlaveAsgariGecimIndirimiHesapla(const QString& SicilNo, const puantaj_record& Pj,
                                                   const PayrollParameters& P, const Brut2NetMasR& Mas, int Yil, int Ay,
                                                   int AyIci, bool AsgariUcretli) = 0;
    double IadeTutariHesapla(double FaturaTutari, double OzelIndirimMatrahi, double OzelIndirimGV,
                             const PayrollParameters& P, const QString& SicilNo);
    double IadeTutariHesapla(double FaturaTutari, double OzelIndirimMatrahi, double OzelIndirimGV,
                             const PayrollParameters& P, const QString& SicilNo, const Brut2NetMasR& Mas);

    // --- Floor, ceiling and the minimum wage ---

    static double DoCalculateSSKTabanValue(const TDataSet& Glob);
    static double DoCalculateSSKTavanValue(const puantaj_record& Pj, const Brut2NetMasR& Mas, const TDataSet& Glob,
                                           const TDataSet& KodPrm, bool Raporlu);
    static double DoGetCalisilanGuneGoreTabanDegeri(const puantaj_record& Pj, double SSKTaban);
    static double DoGetAsgariUcretGunlukDegeri(const TDataSet& Glob);
    static double DoGetAsgariUcretCalismaGunu(double Gun, double ToplamGun, double IsverenMatrahi);
    static double AsgariUcretKazanci(const TDataSet& Glob, double SSKGunu);
    static double AsgariUcretKazanci(const puantaj_record& Pj, const TDataSet& Glob) {
        return IzinDahilAsgariUcretKazanci(Pj, Glob);
    }
    static double IzinDahilAsgariUcretKazanci(const puantaj_record& Pj, const TDataSet& Glob);
    static double IzinHaricAsgariUcretKazanci(const puantaj_record& Pj, const TDataSet& Glob);
    static double AsgariUcretIsverenPrimi(double Matrah, double ToplamGun, double MadenGun, double NormalOran,
                                          double MadenOran);
    static double AsgariUcretIsverenPrimi(const puantaj_record& Pj, const TDataSet& Glob) {
        return IzinDahilAsgariUcretIsverenPrimi(Pj, Glob);
    }
    static double IzinDahilAsgariUcretIsverenPrimi(const puantaj_record& Pj, const TDataSet& Glob);
    static double IzinHaricAsgariUcretIsverenPrimi(const puantaj_record& Pj, const TDataSet& Glob);
    // The minimum wage of the company's first month in the year.
    double YilinIlkAsgariUcretDegeri(const QString& Isyeri);
    // The rates are fractions: 0.14, not 14.
    double YilinIlkNetAsgariUcretDegeri(const QString& Isyeri, double SskOran, double GvOran, double DvOran);

    // --- Mining shares of the premiums ---

    static double MadenIsverenHesabi(const puantaj_record& Pj, double IsverenNormalHesabi);
    static double MadenIsciHesabi(const puantaj_record& Pj, double IsciNormalHesabi);
    static double MadenIsci(const puantaj_record& Pj);
    static double MadenIsveren(const puantaj_record& Pj);

    // --- Other values ---

    // The law code under which the month's premiums are declared.
    QString SicilKanun(const QString& Isyeri, const QString& SicilNo, int AyIci);
    static double DoGetIsKazalariMatrahi(double IsverenMatrahi, double IzinMatrahi, bool K5510M80Enabled) {
        return K5510M80Enabled ? IsverenMatrahi : IsverenMatrahi - IzinMatrahi;
    }
    static double DoGetIsverenOranForIsverenIzinPrimi(const puantaj_record& Pj, bool K5510M80Enabled) {
        return K5510M80Enabled ? Pj.ssk_isvr_oran : Pj.ssk_isvr_oran - Pj.iskaz_oran;
    }
    static bool DoGetIsPuantajArge(const puantaj_record& Pj) { return Pj.Arge; }
    static double DoGetToplamIsciIkramiye(const puantaj_record& Pj, const Brut2NetMasR& Mas) {
        return Pj.Arge ? 0 : Pj.ssk_isci_ikramiye_hes + Mas.DEV_SSK_ISC_IKRAMIYE;
    }
    static double DoGetToplamIsverenIkramiye(const puantaj_record& Pj, const Brut2NetMasR& Mas) {
        return Pj.Arge ? 0 : Pj.ssk_isvr_ikramiye_hes + Mas.DEV_SSK_ISVR_IKRAMIYE;
    }

protected:
    // Conditions for the stored totals whose exemptions count as used already. In a normal payroll these are the
    // earlier parts of the month, or the earlier months of the year; in a difference payroll both mean the whole past
    // month.
    virtual QString UsedInMonthCondition() const = 0;
    virtual QString UsedInYearCondition() const = 0;
    double SumOfTotals(const char* column, const QString& Isyeri, const QString& SicilNo,
                       const QString& monthCondition);
    double UsedMinimumWageExemption(const char* exemption, const TDataSet& Sirket, const QString& SicilNo, bool Fark);

    TXQuery& SearchQ() { return *searchQ_; }
    int FYil;
    int FAy;

private:
    double IadeTutari(double FaturaTutari, double OzelIndirimMatrahi, double OzelIndirimGV, const PayrollParameters& P,
                      const QString& SicilNo, double ilkAsgariUcret, double agiOrani, double ilkDilimOrani);
    double Vergi1999(const QString& SicilNo, const TDataSet& OzGelir, double matrah, double ozelIndirimMatrahi);
    double AgiOrani(bool spouse, int children, double own, const TDataSet& Glob) const;
    double LimitAllowance(const QString& SicilNo, const PayrollParameters& P, int SimdikiAyIci, double entitled,
                          double limit, double tax);

    std::unique_ptr<TXQuery> searchQ_;
};

// The normal payroll of a month.
class TNormalPuantajHesap : public TPuantajHesap {
public:
    using TPuantajHesap::TPuantajHesap;

    double KumuleGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const override;
    double KumASGUCRGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const override;
    double KumuleGelirVergisi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const override;
    double OzelIndirim(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas) override;
    double SakatlikIndirimi(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas,
                            int SimdikiAyIci, const QString& SicilNo) override;
    double GocmenIndirimi(const puantaj_record& Pj, const PayrollParameters& P, const Brut2NetMasR& Mas) override;
    double DoGetTersBakiye(const Brut2NetMasR& Mas, int SimdikiAyIci) const override {
        return SimdikiAyIci == 0 ? Mas.tersbakiye : 0;
    }
    double IlaveAsgariGecimIndirimiHesapla(const QString& SicilNo, const puantaj_record& Pj, const PayrollParameters& P,
                                           const Brut2NetMasR& Mas, int Yil, int Ay, int AyIci,
                                           bool AsgariUcretli) override;

protected:
    QString UsedInMonthCondition() const override;
    QString UsedInYearCondition() const override;

private:
    double OrtalamaNetUcret(const QString& SicilNo, const QString& Isyeri, int AyIci, bool withAllowance,
                            double current, int lastMonth, int year);
};

// A difference (retroactive) payroll of a month that has been calculated before. Monthly deductions and allowances
// aren't granted again.
class TFarkPuantajHesap : public TPuantajHesap {
public:
    using TPuantajHesap::TPuantajHesap;

    bool GetFarkHesapEnabled() const override { return true; }
    double KumuleGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const override;
    double KumASGUCRGelirVergisiMatrahi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const override;
    double KumuleGelirVergisi(const puantaj_record& Pj, const TDataSet& SicilAyOtr) const override;
    double OzelIndirim(const puantaj_record&, const PayrollParameters&, const Brut2NetMasR&) override { return 0; }
    double SakatlikIndirimi(const puantaj_record&, const PayrollParameters&, const Brut2NetMasR&, int,
                            const QString&) override {
        return 0;
    }
    double GocmenIndirimi(const puantaj_record&, const PayrollParameters&, const Brut2NetMasR&) override { return 0; }
    double DoGetTersBakiye(const Brut2NetMasR&, int) const override { return 0; }
    double IlaveAsgariGecimIndirimiHesapla(const QString&, const puantaj_record&, const PayrollParameters&,
                                           const Brut2NetMasR&, int, int, int, bool) override {
        return 0;
    }

protected:
    QString UsedInMonthCondition() const override;
    QString UsedInYearCondition() const override;
};
