#pragma once

#include <vector>

#include "module/common/payroll_items.h"
#include "platform/runtime/date_time.h"
#include "platform/runtime/text.h"

// Everything that the gross-to-net calculation needs of one employee-month, read once from the payroll tables.
struct Brut2NetMasR {
#define MONTH(field, ...) field
#define FIELD(type, name, ...) type name{};
#include "module/engine/calculation/brut2net_columns.inc"
    bool YabanciOzel = false;       // foreign-employee split of August 2003 applies
    bool YERINDE_ARGE = false;      // R&D work on site (R&D lines count in the tax base)
    bool TERORLE_MUCADELE = false;  // anti-terror service status
    double YilinIlkAsgariUcreti = 0;
    // Ceiling excess of the two months before (art. 80), its net counterpart, and that of R&D.
    double K5510M80_BIRONCEKIAY_SARKAN_TUTAR = 0;
    double K5510M80_IKIONCEKIAY_SARKAN_TUTAR = 0;
    double K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR = 0;
    double K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR = 0;
    double K5510M80_ARGE_BIRONCEKIAY_SARKAN_TUTAR = 0;
    double K5510M80_ARGE_IKIONCEKIAY_SARKAN_TUTAR = 0;
    bool DoNotUseSarkanValues = false;  // this excess is not used in this calculation
};

// One payroll line.
struct Brut2NetTraR {
#define LINE(field, ...) field
#define FIELD(type, name, ...) type name{};
#include "module/engine/calculation/brut2net_columns.inc"
    double carpan1 = 0;           // multiplier of the item for the employee's scale
    bool NetSarkanBrutu = false;  // item holds the gross of a net carried amount
    double deger = 0;             // days, hours, count or amount, by `carpan`
    double tutar = 0;             // amount
    double PNeti = 0;             // agreed net amount
    double Edeger = 0;            // in a difference payroll: `deger` and amount of what the month paid
    double Etutar = 0;
    double paidByEarlierParts = 0;  // its amount in the month's closed parts (normal payrolls only)
};

// The inputs of one employee-month with its payroll lines. Whoever calculates the same month many times loads
// them once and hands them to the engine again; the engine writes into them as CalculateBrut2Net tells.
struct Brut2NetInputs {
    Brut2NetMasR mas;
    std::vector<Brut2NetTraR> lines;
};
