#pragma once

#include "module/common/parameter_row.h"
#include "platform/runtime/date_time.h"

class TXQuery;

// Days of service as whole years, months of 30 days and the rest.
class TCalismaGunuBilesenleri {
public:
    int Yil = 0;
    int Ay = 0;
    int Gun = 0;

    void GunSayisiniBilesenlerineAyir(int CalismaGunu, int BirYilKacGun);
};

// Calculates how long an employee has served, for severance and notice pay.
class TKidemHesap {
public:
    const TDataSet* KidemParam = nullptr;  // the row with the severance rules
    TDateTime GirisTar = 0;
    TDateTime CikisTar = 0;
    int CalismaGunu = 0;  // without the employee's extra days
    PayrollParameters Parametreler;

    // Returns the days of service, including the employee's extra days. Sets GirisTar to the first entry that counts,
    // if the rules use the entry and exit history or an earlier employment doesn't count.
    int CalismaGunuHesapla(const TDataSet& Kidem, const TDataSet& Sirket);
    int CalismaGunuAsMonth(const TCalismaGunuBilesenleri& Bilesenler, bool ihbarmi) const;
    // Returns the value of the first of six bands of service that contains `CalisilanAySuresi` months, or 0.
    int CalismaGununeGoreAraliktanDegerBul(const QString& BaslangicSureOnStr, const QString& BitisSureOnStr,
                                           const QString& SureOnStr, int CalisilanAySuresi, bool ihbarmi) const;

private:
    int DaysBetween(TDateTime first, TDateTime last) const;
    void CountFromStartDate(const TDataSet& Kidem);
    void CountEmploymentHistory(const TDataSet& Kidem);
    void CountLedgerDays(const TDataSet& Kidem, const TDataSet& Sirket);
    int SumLedgerDays(QString company, QString employee, TDateTime date, int currentPeriod) const;
    void DropIneligibleService(const TDataSet& Kidem);
    bool HasBothDates() const { return GirisTar != 0 && CikisTar != 0; }
};

// Selects the severance rules: those of the wage code when they are filled in, otherwise the company's.
const TDataSet& KidemParamSatiriSec(const QString& Isyeri, const QString& HesapKodu, const TDataSet& KidemPar,
                                    TXQuery& KidHesap);
bool KidemParamSatiriDolu(const TDataSet& Row);

// The days of pay for each year of service under a wage code's rules: the same for all employees, or by bands of
// service.
int KidemGunuBul(const TDataSet& KidHesap, const TDataSet& Kidem, const PayrollParameters& P, TDateTime GirisTar,
                 TDateTime CikisTar);
bool KidemGunuDetayliMi(const TDataSet& KidHesap);
int DetayliKidemGunuBul(const TDataSet& KidHesap, const TDataSet& Kidem, const PayrollParameters& P, TDateTime GirisTar,
                        TDateTime CikisTar);
