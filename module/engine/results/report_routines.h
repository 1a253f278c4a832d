#pragma once

#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"

class TPuantajHesap;

// Calculations with a payroll month that reports and documents share.

// An employee's invoices, and the tax base and income tax from which the refund is calculated.
struct RefundReceipts {
    double FaturaTutari = 0;
    double OzelIndirimMatrahi = 0;
    double OzelIndirimGV = 0;
};
double CalculateTaxRefund(const PayrollParameters& P, const RefundReceipts& Receipts, const QString& SicilNo, int Yil,
                          int Ay);
// The same for the company's current month.
double CalculateTaxRefundForPeriod(const PayrollParameters& P, const RefundReceipts& Receipts, const QString& SicilNo);

double GetFirstMinimumWageOfYear(const QString& Isyeri, int Yil, int Ay);

// The income tax on `MonthBase` when `PriorBase` has already been taxed in the year. `Cumulative` calculates it as the
// year's tax with this month less the year's tax without it.
double CalculateIncomeTaxOnBase(const TPuantajHesap& Hesap, bool Cumulative, const TDataSet& Gelir, double PriorBase,
                                double MonthBase);

// When an employee does research all month, his leave counts as research, too. These functions apply this to days or
// bases.
inline double AddIfFullTimeArge(const puantaj_record& Pj, double Amount, double Leave) {
    return Pj.IsFullTimeArge ? Amount + Leave : Amount;
}
inline double SubtractArgePart(const puantaj_record& Pj, double Research, double Leave, double Whole) {
    return Whole - AddIfFullTimeArge(Pj, Research, Leave);
}

inline void ClearPuantajRecord(puantaj_record& Pj) { Pj = {}; }
// For documents that declare leave on a separate line: the first function keeps only the month's leave, the second
// removes it. The fields that they change can be saved before and restored after.
void KeepLeavePartOnly(puantaj_record& Pj);
void RemoveLeavePart(puantaj_record& Pj);
void SaveDayAndBaseFields(const puantaj_record& Pj, puantaj_record& Saved);
void RestoreDayAndBaseFields(puantaj_record& Pj, const puantaj_record& Saved);
