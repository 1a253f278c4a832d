#pragma once

#include "module/engine/calculation/puantaj_record.h"
#include "platform/runtime/text.h"

// The debt of the company that a remission reduces. Each value is the number of its liability item in the voucher.
enum class Debt { Premium = 15, IncomeTax = 16, StampTax = 19, Wages = 20 };

// An amount that the state waives under an incentive law: one REMISSION row of laws.inc.
struct Remission {
    double puantaj_record::*amount;
    QStringView carried;  // column of SICILAY for earlier parts of the month
    QStringView total;    // column of PUAN
    Debt debt;
    int item;  // number of the employer's cost item in the voucher
    int name;
};

inline constexpr Remission Remissions[] = {
#define REMISSION(amount, carried, total, line, lessens, item, name) \
    {&puantaj_record::amount, u"" #carried, u"" #total, Debt::lessens, item, name},
#include "module/engine/incentives/laws.inc"
};

// The sum of all remissions that reduce `debt`.
double SumOfRemissions(const puantaj_record& Pj, Debt debt);
// Stores the sums of remitted premiums, income tax, stamp tax and wages in `Pj`.
void StoreSumsOfRemissions(puantaj_record& Pj);
