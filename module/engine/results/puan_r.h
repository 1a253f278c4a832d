#pragma once

#include "module/common/batch_run.h"
#include "module/engine/calculation/puantaj_record.h"

class TDataSet;

// The totals of an employee month as PUAN and FPUAN store them, so that reports and declarations needn't calculate it
// again. One record can sum several calculated months.
struct PuanR {
    QString ISYERI;
    QString SICILNO;
    int YIL = 0;
    int AY = 0;
    int AYICI = 0;

#define SUM(field, column, amount) double field = 0;
#define SET(field, column, amount) double field = 0;
#include "module/engine/results/puan_r_fields.inc"
#undef SUM
#undef SET

    // These two pairs share the columns TTAS_ISCI and TTAS_ISVR. Since the savings fund has ended, the columns hold the
    // tax figures.
    double ttas_isci = 0;
    double ttas_isvr = 0;
    double tolmali_gv_kum = 0;
    double tgv_fark_tut = 0;

    int TK4447_GM26_HESAPLANAN_GUN = 0;
    double TAVANSTOPNETODENECEK = 0;  // the net pay plus the month's advances
};

// Adds the calculated month `Pj` to the totals. Company, employee and month come from `SicilAy`, the part of the month
// from `AyIci`.
void PuantajBilgileriHazirla(PuanR& Puan, const TDataSet& SicilAy, const puantaj_record& Pj, int AyIci,
                             const BatchRun::Progress& status = {});

// Returns the INSERT statement of the row, or executes it and returns an empty text. Executing needs the right to
// insert in that month; without it the user gets a message and the work is aborted, because a month without totals is
// missing in all reports.
QString PuanKaydiEkle(const PuanR& Puan, bool Execute, bool Fark);
