#pragma once

#include <QStringView>

class TDataSet;

// These functions update payroll lines after a change of the employee's entry or exit date, wage code, wage, wage kind
// or family. Their arguments must be the rows of the employee, his month, his wage code and the company. A year or
// month of 0 is the company's current one. Lines that the user may not change in that month stay as they are.

// Creates the missing lines and calculates all lines again or, with `DayItemsOnly`, only the earnings that count normal
// days, weekly rest and holidays. Also adds the missing severance items. With `RenewsSeverance`, calculates the
// severance amounts of earnings and fixed allowances again, too.
void CreateDayEarningLines(const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                           const TDataSet& Sirket, bool DayItemsOnly, int Yil = 0, int Ay = 0,
                           bool RenewsSeverance = true);
void DeleteDayEarningLines(const TDataSet& SicilAy, const TDataSet& Sirket, const TDataSet& Hesap, bool DayItemsOnly);
// Recalculates the lines whose items have one of the multiplier letters, or all lines when `Letters` is empty. The
// letter "Z" clears the nets of private insurance instead. With `AsInNewMonth`, ignores HESAPLANDI, which says that
// items due once a month were already calculated. Without `RenewsSeverance`, the amounts for severance stay.
void UpdateLinesByCarpan(QStringView Letters, const TDataSet& SicilAy, const TDataSet& Hesap, const TDataSet& Sirket,
                         char PreviousWageKind, bool AsInNewMonth = false, bool RenewsSeverance = true);
