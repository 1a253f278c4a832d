#pragma once

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"

// What the state remits (waives) for one employee month under one law.
struct TTerkin {
    double Gun = 0;       // days that it covers
    double Matrah = 0;    // the base that the amount is calculated from
    double Tutar = 0;     // the amount that the state waives
    double Ucret = 0;     // the wage part of the base
    double Issizlik = 0;  // the remitted unemployment premium
    double Gun2 = 0;      // law 5763 art. 20: days from the anniversary on
    double Matrah2 = 0;   // the base of Gun2; under other laws, an amount to compare Matrah with
    double Issizlik2 = 0;
};

// Calculates the remission of each incentive law for an employee month whose taxes are calculated. A difference payroll
// follows the laws of the month that it corrects, also those that have ended since. A law that doesn't apply gives
// zeros. Nothing is stored.
class TTerkinHesaplayici {
public:
    TTerkinHesaplayici(const QString& SicilNo, const QString& Isyeri, const puantaj_record& Pj, const Brut2NetMasR& Mas,
                       const PayrollParameters& P, int Yil, int Ay, bool Fark);

    // For employees hired from 2008 to 2009: the employer's premium for five years, a fifth less each year.
    TTerkin Kanun5763M20TerkinDegerleriniHesapla() const;
    // Five percentage points of the employer's premium, or as many as the clerk has entered.
    TTerkin Kanun5763M24TerkinDegerleriniHesapla() const;
    // For disabled employees.
    TTerkin Kanun4857M30TerkinDegerleriniHesapla() const;
    // For workplaces in provinces with incentives.
    TTerkin Kanun5084GvTerkinDegerleriniHesapla(double birinciDilimOrani) const;
    TTerkin Kanun5084SskTerkinDegerleriniHesapla() const;
    // For research and development.
    TTerkin Kanun5746GvTerkinDegerleriniHesapla() const;
    TTerkin Kanun5746SskTerkinDegerleriniHesapla() const;
    TTerkin Kanun5746DVTerkinDegerleriniHesapla() const;
    TTerkin Kanun5921GM9TerkinDegerleriniHesapla() const;
    TTerkin Kanun5921EM2TerkinDegerleriniHesapla() const;
    TTerkin Kanun6111GM10TerkinDegerleriniHesapla() const;
    TTerkin Kanun6486TerkinDegerleriniHesapla() const;
    TTerkin Kanun6645Madde28SSKTerkinDegerleriniHesapla() const;
    TTerkin KHK687SSKTerkinDegerleriniHesapla() const;
    TTerkin KHK687GVTerkinDegerleriniHesapla(double birinciDilimOrani) const;
    TTerkin KHK687DVTerkinDegerleriniHesapla() const;
    TTerkin Kanun4447GM19SSKTerkinDegerleriniHesapla(const QString& SicilKanun) const;
    TTerkin Kanun4447GM19GVTerkinDegerleriniHesapla(double birinciDilimOrani) const;
    TTerkin Kanun4447GM19DVTerkinDegerleriniHesapla() const;
    TTerkin Kanun4447GM26TerkinDegerleriniHesapla(double terkinGun) const;
    TTerkin Kanun4447GM30TerkinDegerleriniHesapla() const;
    // Daily wage support paid by the state.
    TTerkin Kanun7166M8UcretTerkinDegerleriniHesapla() const;
    TTerkin Kanun7256M28UcretTerkinDegerleriniHesapla() const;
    TTerkin Kanun6322IsverenTerkinDegerleriniHesapla() const;
    TTerkin Kanun6322IsciTerkinDegerleriniHesapla() const;
    TTerkin Kanun6322GVTerkinDegerleriniHesapla(double birinciDilimOrani) const;

    double Kanun5763M24TerkinineTabiGunleriHesapla() const;
    double Kanun5921GM9TerkinineTabiGunleriHesapla(TDateTime BunyeGirisTarihi) const;
    double Kanun5921EM2TerkinineTabiGunleriHesapla() const { return TerkinGunu(); }
    double Kanun6111GM10TerkinineTabiGunleriHesapla(TDateTime BaslangicTarihi, int Sure) const;
    double Kanun4447GM19TerkinineTabiGunleriHesapla(TDateTime BaslangicTarihi, int Sure) const;
    double Kanun4447GM26TerkinineTabiGunleriHesapla(TDateTime BaslangicTarihi, int Sure) const;
    double Kanun4447GM30TerkinineTabiGunleriHesapla(TDateTime BaslangicTarihi, int Sure) const;
    double Kanun7166M8TerkinineTabiGunleriHesapla(TDateTime BaslangicTarihi, int Sure) const;
    double Kanun7256M28TerkinineTabiGunleriHesapla(TDateTime BaslangicTarihi, int Sure) const;
    static double Kanun5763M20TerkiniDilimOraniniHesapla(int PersonelKacinciYil);

private:
    double Rate(const char* partyAndBranch) const;
    double IsverenIssizlikOrani() const { return Rate("ISVR_ISZ_"); }
    double GunlukAsgariUcret() const;
    double EarlierPartDays(double days) const;
    double NormalGun() const;
    double IzinGun() const;
    double MadenGun() const;
    double PrimGunu() const;
    double TerkinGunu() const;
    double NormalVeIzinGunu() const;
    double AsgariUcretIsverenPrimi(double gun) const;
    double IsverenPrimi(double matrah, double gun) const;
    double MonthBase() const;
    double TreasuryPointsOfMonth() const;
    double TreasuryShare(double base) const;
    bool FollowsRulesSince(int year, int month) const;
    void ShareBaseByDays(TTerkin& terkin, double days) const;
    double DaysWithinTerm(TDateTime start, int months) const;
    double WageSupportDays(TDateTime start, int months) const;
    double AddEarlierParts(double ofPart, QStringView total) const;  // `total`: a column of PUAN
    double MonthAllowance() const;
    double RemittedMinimumWageIncomeTax(double base, double birinciDilimOrani) const;
    double MinimumWageIncomeTax(double base, double birinciDilimOrani) const;
    double RemittedMinimumWageStampTax(double base, double remittedBefore) const;

    // Premium rates for the incentives of law 4447, from the month's legal parameters and the company's.
    struct IncentiveRates;
    IncentiveRates ReadIncentiveRates() const;
    double PremiumOfMinimumWage(const IncentiveRates& rate, double days) const;
    static void ChooseSmallerAmount(TTerkin& terkin);

    QString sicilNo_;
    QString isyeri_;
    puantaj_record Pj;
    const Brut2NetMasR& M;
    PayrollParameters rows_;
    int yil_;
    int ay_;
    TDateTime month_;  // the month's first day
    bool fark_;
    // Whether leave days count as days of remission.
    bool fiiliIzinGun_;
    bool k5921EM2UstLimit_;
};
