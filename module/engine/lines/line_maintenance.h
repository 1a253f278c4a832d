#pragma once

#include <QStringView>

class TDataSet;

// These functions update payroll lines after a change of the employee's entry or exit date, wage code, wage, wage kind
// or family. Their arguments must be the rows of the employee, his month, his wage code and the company. A year or
// month of 0 is the company's current one. Lines that the user may not change in that month stay as they are.

// Creates the missing payroll lines, then calculates all lines or, with `DayItemsOnly`, only the earnings for normal
// days, weekly rest days and holidays. With `RenewsSeverance`, also recalculates the amounts for severance pay.
void CreateDayEarningLines(const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                           const TDataSet& Sirket, bool DayItemsOnly, int Yil = 0, int Ay = 0,
                           bool RenewsSeverance = true);
void DeleteDayEarningLines(const TDataSet& SicilAy, const TDataSet& Sirket, const TDataSet& Hesap, bool DayItemsOnly);
// Recalculates the payroll lines of items whose multiplier (CARPAN) is one of `Letters`, or all lines if `Letters` is
// empty. With `AsInNewMonth`, this includes items that are due once a month and were already calculated. The letter Z
// only clears the net amounts (NETI) on the deduction lines of private insurance.
void UpdateLinesByCarpan(QStringView Letters, const TDataSet& SicilAy, const TDataSet& Hesap, const TDataSet& Sirket,
                         char PreviousWageKind, bool AsInNewMonth = false, bool RenewsSeverance = true);
