#pragma once

#include <vector>

#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"
#include "platform/runtime/date_time.h"

struct SeveranceRequest {
    const TDataSet& Kidem;      // the employee's severance row
    const TDataSet& KidHesap;   // the rules of his severance code
    int KidG = 30;              // days paid for a year of service
    double KidemTavani = 0;     // ceiling for an exit in a month without legal parameters
    double DamgaOrani = 0;      // stamp tax, per mille
    bool IhbarVar = false;      // notice pay is due
    TDateTime CikisTarihi = 0;  // the recorded exit
    TDateTime GirisTar = 0;     // start of service
    TDateTime CikisTar = 0;     // the exit to calculate for
    // Recalculates the severance lines for that exit. The stored lines stay as they are.
    bool TempMode = false;
};

// An earning or allowance that counts in the severance wage.
struct SeveranceLine {
    ItemKey item;
    bool IsWage = false;  // part of the wage, not an extra
    double Yearly = 0;
    double Monthly = 0;
    double Daily = 0;
};

// Amounts are not rounded, except the net amounts KNet and INet.
struct SeverancePay {
    double Ucreti = 0;
    QString UcretNevi;
    TDateTime GirisTar = 0;  // first day of the service that was counted

    int KCalg = 0;    // days of service
    int IGun = 0;     // days of notice
    double gtot = 0;  // gross of the severance lines per day; atot: per month
    double atot = 0;
    std::vector<SeveranceLine> Lines;
    double Ceiling = 0;   // the monthly ceiling that was applied
    double KEsasGun = 0;  // days of severance pay
    double KEsasKaz = 0;  // pay for each severance day, limited by the ceiling
    double Kbrut = 0;
    double KDamga = 0;
    double KNet = 0;
    double IBrut = 0;
    double IGv = 0;
    double IDamga = 0;
    double INet = 0;
    // The minimum wage's exemptions that were used against these taxes.
    double IAsgUcrGV_IND = 0;
    double IAsgUcrDV_IND = 0;
};

// Severance pay (kıdem tazminatı) and notice pay (ihbar tazminatı) of one employee at one exit date.
SeverancePay CalculateSeverancePay(const PayrollParameters& P, const SeveranceRequest& Request);
