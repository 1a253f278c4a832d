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

    // How many of each banknote and coin the net pay takes, the largest first.
    std::array<int, 21> paralar{};
};

// Reads a stored month back without calculating it; all zero when there is none.
void LoadPuanTotals(puantaj_record& Pj, const QString& SicilNo, const QString& Isyeri, int AyIci, int Ay, int Yil);
// From a row with columns of PUAN or FPUAN. What they don't keep stays as it is, as the detail of a calculation.
void ReadPuanTotals(puantaj_record& Pj, const TDataSet& totals);
// Adds amounts and days as payslips print them, in whole cents; rates are taken over.
void AddInWholeCents(puantaj_record& sum, const puantaj_record& month);

// Every amount, count and flag with its name, in the record's order: for scripts, reports and test cases.
void ForEachPuantajField(const puantaj_record& Pj,
                         const std::function<void(const char* name, const Variant& value)>& visit);
