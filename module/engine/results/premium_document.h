#pragma once

#include <array>

#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"

// The monthly premium and service document that the employer files: one line of an employee-month, the document's
// totals, and the premiums of each insurance branch.

struct rap_rec {
    QString ssk_durum;  // this and taskes are filled by the document programs
    double once = 0;    // persons from the month before; below: entered, both together, left
    double giren = 0;
    double buay = 0;
    double cikan = 0;
    double topgun = 0;
    double izingun = 0;
    double izinmat = 0;
    double normmat = 0;  // worker's premium base
    double ifark = 0;    // the employer's premium base less the worker's
    double topmat = 0;   // employer's premium base
    double iscipri = 0;
    double isvrpri = 0;
    double toppri = 0;
    double taskes = 0;
    double aynak = 0;  // gross in cash and in kind
    double GVTerkin = 0;
    double IsvrTerkin = 0;
    double K5763M20Terkin = 0;
    double K5763M24Terkin = 0;
    double K4857M30Terkin = 0;
    double ArgeTerkin = 0;
    double K5921GM9Terkin = 0;
    double ArgeGVTerkin = 0;
    double K6111GM10Terkin = 0;
    double K5921EM2Terkin = 0;
    double K6486_Terkin_Tutar = 0;
    double K6645_Terkin_Tutar = 0;
    double KHK687_TERKIN_TUTAR = 0;
    double KHK687_GV_TERKIN_TUTAR = 0;
    double KHK687_DV_TERKIN_TUTAR = 0;
    double K6322_Terkin_Isveren_Tutar = 0;
    double K6322_Terkin_Isci_Tutar = 0;
    double K6322_GV_Terkin_Tutar = 0;
    double ARGE_DV_TERKIN = 0;
    double K4447GM19Terkin = 0;
    double K4447GM19_GV_Terkin = 0;
    double K4447GM19_DV_Terkin = 0;
    double K4447GM19IssizlikTerkin = 0;
    double K7166M8Terkin = 0;
    double K4447GM26IszTerkin = 0;
    double K4447GM26SgkTerkin = 0;
    double K7256M28Terkin = 0;
    double K4447GM30IszTerkin = 0;
    double K4447GM30SgkTerkin = 0;
#define ONLY_NEW_LAWS
#define REMISSION(amount, carried, total, line, ...) double line = 0;
#include "module/engine/incentives/laws.inc"
};

// Totals of the document: normal employees; apprentices; foreigners without old-age insurance; these three together;
// pensioners; all; insured women; leave. The array counts them from 0, the printed forms from 1.
using mats_rec = std::array<rap_rec, 8>;
// The insurance branches, in the order of the arrays: accidents, maternity, sickness, apprentices' sickness, old age,
// unemployment, pensioners' support.
using sskmat_rec = std::array<double, 7>;
using sskora_rec = std::array<double, 7>;
// Premiums of the first five branches, their sum, unemployment, the sum with it, pensioners' support.
using sskpri_rec = std::array<double, 9>;

struct PremiumDocBuffers {
    mats_rec mats;
    sskmat_rec sskmat{};
    sskora_rec sskora{};
    sskpri_rec sskpri{};
};
inline void ClearPremiumDocBuffers(PremiumDocBuffers& Buffers) { Buffers = {}; }

struct PremiumDocEmployee {
    const TDataSet& SicilAy;  // SICILAY row with the values of earlier parts of the month
    bool HesapSsk = true;     // employees with this wage code are insured
    char SskDurum = 'N';      // N normal, C apprentice, E pensioner, Y foreigner
    char Cinsiyet = 'E';
    TDateTime GirisTar = 0;
    TDateTime CikisTar = 0;
};

// Builds the document line of a calculated employee month and adds it to the totals and to the bases of the insurance
// branches. BelgeTur: E mining, I notional service, A research, H everything else. ToplamMatrah replaces the employer's
// base unless it is 0. Clears the research part of a pensioner's month in `Pj`.
rap_rec FillPremiumDocRecord(PremiumDocBuffers& Buffers, const PayrollParameters& P, const PremiumDocEmployee& Employee,
                             puantaj_record& Pj, char BelgeTur, double ToplamMatrah = 0);
// The same for the difference payroll of the month `Difference`. Sets the days in `Pj` to those of that month.
rap_rec FillFarkPremiumDocRecord(PremiumDocBuffers& Buffers, const PayrollParameters& P, YearMonth Difference,
                                 const PremiumDocEmployee& Employee, puantaj_record& Pj, char BelgeTur);

struct WageSupportPerDay {
    double K7166M8GunTutar = 0;
    double K7256M28GunTutar = 0;
};
// Sets the premium rates of the insurance branches, and adds the premiums on the bases collected so far.
WageSupportPerDay ReadSGKPremiumRates(PremiumDocBuffers& Buffers, const PayrollParameters& P, char BelgeTur,
                                      QStringView SskDurum, QStringView SskBelge, bool TerorleMucadele);
