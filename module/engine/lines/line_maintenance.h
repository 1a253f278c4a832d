#pragma once

#include <QStringView>

class TDataSet;

// These functions update payroll lines after a change of the employee's entry or exit date, wage code, wage, wage kind
// or family. Their arguments must be the rows of the employee, his month, his wage code and the company. A year or
// month of 0 is the company's current one. Lines that the user may not change in that month stay as they are.

// Creates the missing payroll lines. Then calculates all lines or, with `DayItemsOnly`, only the earnings that count
// normal days, weekly rest days or holidays. Also adds missing rows to KIDEMPUA, which holds the earnings and
// allowances that count for severance pay. With `RenewsSeverance`, recalculates the rows that KIDEMPUA already has,
// too, except allowances without a fixed amount.
void CreateDayEarningLines(const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                           const TDataSet& Sirket, bool DayItemsOnly, int Yil = 0, int Ay = 0,
                           bool RenewsSeverance = true);
void DeleteDayEarningLines(const TDataSet& SicilAy, const TDataSet& Sirket, const TDataSet& Hesap, bool DayItemsOnly);
// Recalculates the payroll lines of items whose multiplier (CARPAN) is one of `Letters`, or all lines if `Letters` is
// empty. The multiplier is the way in which an item's amount is calculated, such as per day or per child. With
// `AsInNewMonth`, also recalculates items that are due once a month and were already calculated (HESAPLANDI). With
// `RenewsSeverance`, also recalculates the amounts that count for severance pay. The letter "Z" has another purpose: it
// only clears the net amounts (NETI) on the deduction lines of private insurance.
void UpdateLinesByCarpan(QStringView Letters, const TDataSet& SicilAy, const TDataSet& Hesap, const TDataSet& Sirket,
                         char PreviousWageKind, bool AsInNewMonth = false, bool RenewsSeverance = true);
