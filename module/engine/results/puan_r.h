#pragma once

#include "module/common/batch_run.h"
#include "module/engine/calculation/puantaj_record.h"

class TDataSet;

// The totals of an employee-month as PUAN and FPUAN keep them: reports and declarations read these, and calculate
// nothing again. One record can sum several calculated months.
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

    // Two pairs for two columns: since the savings fund has ended, its columns hold the tax figures.
    double ttas_isci = 0;
    double ttas_isvr = 0;
    double tolmali_gv_kum = 0;
    double tgv_fark_tut = 0;

    int TK4447_GM26_HESAPLANAN_GUN = 0;
    double TAVANSTOPNETODENECEK = 0;  // the net pay with the month's advances
};

// Adds the calculated month, and takes the key from the employee-month's row and the period that is given.
void PuantajBilgileriHazirla(PuanR& Puan, const TDataSet& SicilAy, const puantaj_record& Pj, int AyIci,
                             const BatchRun::Progress& status = {});

// The statement that stores the row, or nothing when it has been executed here. Executing needs the right to insert in
// that month: without it the user is told and the work aborts, since a month without its totals is lost to all reports.
QString PuanKaydiEkle(const PuanR& Puan, bool Execute, bool Fark);
