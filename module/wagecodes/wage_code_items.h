#pragma once

#include <functional>

#include "platform/runtime/exceptions.h"

class TDataSet;
struct WageCodeMonth;

// A payroll line that could not be stored.
EXCEPTION_CLASS(ELineNotStored, Exception);

// Gives the code the items of the company's default code that it lacks.
void AddDefaultItems(const TDataSet& Sirket, const QString& HesapKodu);

// Calculates an item's line for each employee of the wage code, and makes those that are missing. HesapDet is the item,
// Hesap its code. Amounts that were typed without a value may stay. Whoever calls it holds the transaction.
void ApplyItemToLines(const TDataSet& HesapDet, const TDataSet& Hesap, const TDataSet& Sirket, bool KeepsTyped,
                      const std::function<void(const QString& SicilNo)>& Progress);

// The employees of the code who have a value or an amount in that item's line.
int CountEmployeesWithLines(const WageCodeMonth& Month, const QString& HesapKodu, const TDataSet& HesapDet);
