#pragma once

#include <QStringView>

class TDataSet;

// Payroll lines follow what changes on the employee: entry or exit date, wage code, wage, wage kind, family. All rows
// are those of the employee, his month and the company; a year or month of 0 is the company's current one. What the
// user may not change in that month stays as it is.

// Makes the lines that are missing and calculates all again. Day items are the earnings that count normal, weekly rest
// and holiday days.
void CreateDayEarningLines(const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                           const TDataSet& Sirket, bool DayItemsOnly, int Yil = 0, int Ay = 0);
void DeleteDayEarningLines(const TDataSet& SicilAy, const TDataSet& Sirket, const TDataSet& Hesap, bool DayItemsOnly);
// Calculates the lines whose items have one of the multiplier letters; all when there is none. "Z" clears the nets of
// deductions instead. `AsInNewMonth` calculates what is due once a month also where the month counts as calculated.
void UpdateLinesByCarpan(QStringView Letters, const TDataSet& SicilAy, const TDataSet& Hesap, const TDataSet& Sirket,
                         char PreviousWageKind, bool AsInNewMonth = false);
