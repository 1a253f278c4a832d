#pragma once

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"

struct TravelOptions {
    QString firstCountry, lastCountry;  // an empty one is no bound
    ItemKey allowance;
    // Beside a gross allowance an exemption; beside a net one another allowance, which pays the part that is free of
    // tax.
    ItemKey exemption;
    Wage wage = Wage::Gross;
    TDateTime rateDate = 0;
    int rateKind = 0;  // buying, selling, and the same for notes
};

// Of one unit of the currency: the latest rate up to that day, or else the first after it. 0 when it has none.
double GetExchangeRate(int currency, int kind, TDateTime date);

// Fills the two lines of those with a trip to the chosen countries in the current month with what they are owed for
// these trips. `employeesSql` is a select of SICILNO.
void WriteTravelAllowances(BatchRun& run, const QString& employeesSql, const TravelOptions& options);
