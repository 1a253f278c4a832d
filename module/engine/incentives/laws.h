#pragma once

#include "module/engine/calculation/puantaj_record.h"
#include "platform/runtime/text.h"

// Which of the company's debts a remission lessens; the number is that of its liability item in the voucher.
enum class Debt { Premium = 15, IncomeTax = 16, StampTax = 19, Wages = 20 };

// What a law remits, as laws.inc tells it.
struct Remission {
    double puantaj_record::*amount;
    QStringView carried;  // column of SICILAY
    QStringView total;    // column of PUAN
    Debt debt;
    int item;  // of the employer's costs
    int name;
};

inline constexpr Remission Remissions[] = {
#define REMISSION(amount, carried, total, line, lessens, item, name) \
    {&puantaj_record::amount, u"" #carried, u"" #total, Debt::lessens, item, name},
#include "module/engine/incentives/laws.inc"
};

// All that is remitted of that debt.
double SumOfRemissions(const puantaj_record& Pj, Debt debt);
// Writes the record's totals of what is remitted.
void StoreSumsOfRemissions(puantaj_record& Pj);
