#pragma once

#include <array>
#include <functional>

#include "platform/runtime/variant.h"

class TDataSet;

// One employee-month as calculated from gross to net.
struct puantaj_record {
#define AMOUNT(name, column) double name = 0;
#define COUNT(name, column) int name = 0;
#define FLAG(name, column) bool name = false;
#include "module/engine/calculation/puantaj_record_fields.inc"
#undef AMOUNT
#undef COUNT
#undef FLAG

    // How many banknotes and coins of each value are needed to pay the net amount, the largest first.
    std::array<int, 21> paralar{};
};

// Reads a stored month back without calculating it; all zero when there is none.
void LoadPuanTotals(puantaj_record& Pj, const QString& SicilNo, const QString& Isyeri, int AyIci, int Ay, int Yil);
// Reads the record from a row of PUAN or FPUAN. Details of a calculation that these tables don't store keep their
// values.
void ReadPuanTotals(puantaj_record& Pj, const TDataSet& totals);
// Adds the amounts and days of `month` to `sum`, each rounded to whole cents as payslips print it. Premium rates are
// copied, not added.
void AddInWholeCents(puantaj_record& sum, const puantaj_record& month);

// Calls `visit` with the name and value of every amount, count and flag, in the record's order.
void ForEachPuantajField(const puantaj_record& Pj,
                         const std::function<void(const char* name, const Variant& value)>& visit);
