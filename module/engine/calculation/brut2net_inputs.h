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
    bool YabanciOzel = false;       // foreign employee in August 2003, when his premiums changed
    bool YERINDE_ARGE = false;      // does research on site, so research lines count in the tax base
    bool TERORLE_MUCADELE = false;  // anti-terror status: has no sickness or unemployment premiums
    double YilinIlkAsgariUcreti = 0;
    // Earnings above the premium ceiling that were carried over from one month before (BIRONCEKI) and from two months
    // before (IKIONCEKI): all of them, those agreed as net, and those for research.
    double K5510M80_BIRONCEKIAY_SARKAN_TUTAR = 0;
    double K5510M80_IKIONCEKIAY_SARKAN_TUTAR = 0;
    double K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR = 0;
    double K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR = 0;
    double K5510M80_ARGE_BIRONCEKIAY_SARKAN_TUTAR = 0;
    double K5510M80_ARGE_IKIONCEKIAY_SARKAN_TUTAR = 0;
    bool DoNotUseSarkanValues = false;  // leaves the carried earnings out of the premium base
};

// One payroll line.
struct Brut2NetTraR {
#define LINE(field, ...) field
#define FIELD(type, name, ...) type name{};
#include "module/engine/calculation/brut2net_columns.inc"
    double carpan1 = 0;           // the item's factor for workers, or for civil servants
    bool NetSarkanBrutu = false;  // item that pays back the net lost to carried earnings
    double deger = 0;             // days, hours, a count or an amount, depending on `carpan`
    double tutar = 0;             // amount
    double PNeti = 0;             // agreed net amount
    double Edeger = 0;            // in a difference payroll: the value and the amount that the past month paid
    double Etutar = 0;
    double paidByEarlierParts = 0;  // paid for the item by the month's closed parts; 0 where no exemption needs it
};

// The inputs of one employee-month with its payroll lines. A caller that calculates the same month many times loads
// them once and passes them to the engine each time. Brut2NetRequest says what the engine changes in them.
struct Brut2NetInputs {
    Brut2NetMasR mas;
    std::vector<Brut2NetTraR> lines;
};
