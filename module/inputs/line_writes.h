#pragma once

#include <QSet>

#include "module/engine/lines/item_lines.h"

class TXQuery;

// What the tools that fill the month's payroll lines do alike. None of them makes or deletes a line.

// Those who have a line of the item, each by the DatabaseKey of his number.
QSet<QString> EmployeesWithLine(const CompanyMonth& month, ItemKey item);
QString MissingLineText(ItemKey item);
QString MissingLineNote(const QString& employee, ItemKey item);

// Opens the rows of his wage code and of one of its items; false unless there are both.
bool PrepareHesapQueries(TXQuery& Hesap, TXQuery& HesapDet, const TDataSet& SicilAy, ItemKey item);

// Has the database give a stored line the amount of its value, and then does the same as the next.
void CalculateStoredLine(const EmployeeMonth& month, ItemKey item, const TDataSet& Sirket);
void CopyAmountToNet(const EmployeeMonth& month, ItemKey item);  // only where the item is agreed as net
// After lines were calculated from the gross wage, as the payroll window does it.
void SettleWageRoundingOf(const CompanyMonth& month, const QStringList& employees);
