#pragma once

#include "module/engine/calculation/calculate_brut2net.h"

// Finds the gross of payroll lines and wages that were agreed as net.

// `Puantaj` must be positioned on the line. Its TUTAR becomes the gross that pays NETI (or, without one, the old TUTAR)
// on top of everything else that the employee earns. The caller must post the row.
void GrossUpKYKLine(TDataSet& Puantaj, const TDataSet& SicilAy, const PayrollParameters& P, bool KeepPetition = false);

struct GrossUpOptions {
    bool StoreWage = false;                  // store the gross wage even if the switch TUMKYKBRUTUCRETGUNCELLE is off
    bool WriteWageNets = false;              // also write each wage line's part of the agreed net
    bool SpreadOverAllLines = false;         // spread the wage over lines with premium days even if others have none
    const Brut2NetInputs* Inputs = nullptr;  // when null, they are read
};
// Grosses up all lines of the employee-month that are agreed as net: first the wage, then the other lines one on top of
// the other, then the carried earnings. Nothing is written until all amounts are known, and then everything in one
// transaction.
void GrossUpAllKYKLines(const TDataSet& SicilAy, const PayrollParameters& P, const GrossUpOptions& Options = {});

// Calculates the line that pays back the net lost to earnings carried over from earlier months.
void GrossUpNetSarkanLines(const TDataSet& SicilAy, const PayrollParameters& P);
