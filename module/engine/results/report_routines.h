#pragma once

#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"

class TPuantajHesap;

// What reports and documents ask of the calculators and of a calculated month.

// Receipts of an employee and what they brought him before.
struct RefundReceipts {
    double FaturaTutari = 0;
    double OzelIndirimMatrahi = 0;
    double OzelIndirimGV = 0;
};
double CalculateTaxRefund(const PayrollParameters& P, const RefundReceipts& Receipts, const QString& SicilNo, int Yil,
                          int Ay);
// Of the company's current month.
double CalculateTaxRefundForPeriod(const PayrollParameters& P, const RefundReceipts& Receipts, const QString& SicilNo);

double GetFirstMinimumWageOfYear(const QString& Isyeri, int Yil, int Ay);

// The income tax of a month's base; cumulative: the year's tax with it less the year's tax without it.
double CalculateIncomeTaxOnBase(const TPuantajHesap& Hesap, bool Cumulative, const TDataSet& Gelir, double PriorBase,
                                double MonthBase);

// The leave of one who does research all month is research too; these count days or bases so.
inline double AddIfFullTimeArge(const puantaj_record& Pj, double Amount, double Leave) {
    return Pj.IsFullTimeArge ? Amount + Leave : Amount;
}
inline double SubtractArgePart(const puantaj_record& Pj, double Research, double Leave, double Whole) {
    return Whole - AddIfFullTimeArge(Pj, Research, Leave);
}

inline void ClearPuantajRecord(puantaj_record& Pj) { Pj = {}; }
// Documents that declare leave on a line of its own keep only the leave of a month for one line and all else for the
// other; the fields are saved before and restored after.
void KeepLeavePartOnly(puantaj_record& Pj);
void RemoveLeavePart(puantaj_record& Pj);
void SaveDayAndBaseFields(const puantaj_record& Pj, puantaj_record& Saved);
void RestoreDayAndBaseFields(puantaj_record& Pj, const puantaj_record& Saved);
