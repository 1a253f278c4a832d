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
    int rateKind = 0;           // buying, selling, and the same for notes
    bool clearsOthers = false;  // those of PaidWithoutTrip
};

// Of one unit of the currency: the latest rate up to that day, or else the first after it. 0 when it has none.
double GetExchangeRate(int currency, int kind, TDateTime date);

// Who has something on the two lines, but no trip this month: his trip was deleted, or the clerk has typed the amount.
QStringList PaidWithoutTrip(const QString& employees, const TravelOptions& options);

// The two lines of those with a trip to the chosen countries in the current month. They hold all his trips of the
// month, so that one country's run doesn't wipe out another's. `employees` is a select of SICILNO.
void WriteTravelAllowances(BatchRun& run, const QString& employees, const TravelOptions& options);
