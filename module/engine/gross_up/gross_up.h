#pragma once

#include "module/engine/calculation/calculate_brut2net.h"

// Payroll lines and wages that were agreed as net amounts get the gross that pays them.

// Puantaj stands on the line; its TUTAR becomes the gross that pays NETI (or, without one, the TUTAR that it has) on
// top of all else that the employee earns. Only in memory: the caller posts it.
void GrossUpKYKLine(TDataSet& Puantaj, const TDataSet& SicilAy, const PayrollParameters& P, bool KeepPetition = false);

struct GrossUpOptions {
    bool StoreWage = false;      // write the gross wage back to the employee-month whatever the company's setting is
    bool WriteWageNets = false;  // write each wage line's part of the agreed net, too
    bool SpreadOverAllLines = false;  // wage lines that count premium days share even beside lines that count none
    const Brut2NetInputs* Inputs = nullptr;  // none to have them read
};
// Every net-agreed line of the employee-month: the wage first, then the other lines one on top of the other, then the
// carried excess. Nothing is written before all amounts are known, and then all or nothing.
void GrossUpAllKYKLines(const TDataSet& SicilAy, const PayrollParameters& P, const GrossUpOptions& Options = {});

// The line that pays back what premium bases carried from earlier months cost the employee.
void GrossUpNetSarkanLines(const TDataSet& SicilAy, const PayrollParameters& P);
