#pragma once

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"

struct TravelOptions {
    QString firstCountry, lastCountry;  // an empty one is no limit
    ItemKey allowance;
    // The item for the part that is free of tax. With a gross allowance it is an exemption, with a net one it is
    // another allowance.
    ItemKey exemption;
    Wage wage = Wage::Gross;
    TDateTime rateDate = 0;
    int rateKind = 0;  // 0 buying, 1 selling; 2 and 3 the same for banknotes
};

// The exchange rate for one unit of the currency: the latest one up to `date`, or else the first one after it. Returns
// 0 if there is none.
double GetExchangeRate(int currency, int kind, TDateTime date);

// Calculates what employees are owed for their trips to the chosen countries in the current month, and writes it into
// two of their payroll lines. `employeesSql` is a SELECT of SICILNO.
void WriteTravelAllowances(BatchRun& run, const QString& employeesSql, const TravelOptions& options);
