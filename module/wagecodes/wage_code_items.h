#pragma once

#include <functional>

#include "platform/runtime/exceptions.h"

class TDataSet;
struct WageCodeMonth;

// A payroll line that could not be stored.
EXCEPTION_CLASS(ELineNotStored, Exception);

// Adds those items of the company's default code that the wage code lacks.
void AddDefaultItems(const TDataSet& Sirket, const QString& HesapKodu);

// Calculates the item's line for each employee with the wage code. `PreviousCarpan` is the item's multiplier before the
// change. The caller provides the transaction.
void ApplyItemToLines(const TDataSet& HesapDet, const TDataSet& Hesap, const TDataSet& Sirket,
                      const QString& PreviousCarpan, const std::function<void(const QString& SicilNo)>& Progress);

// The number of employees with the code who have a value or an amount in that item's line.
int CountEmployeesWithLines(const WageCodeMonth& Month, const QString& HesapKodu, const TDataSet& HesapDet);
