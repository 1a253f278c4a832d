#pragma once

#include <QSet>

#include "module/engine/lines/item_lines.h"

// Functions that the tools which fill the month's payroll lines share. None of these tools creates or deletes a line.

// The employees who have a payroll line of the item, each by the DatabaseKey of his number.
QSet<QString> EmployeesWithLine(const CompanyMonth& month, ItemKey item);
QString MissingLineText(ItemKey item);
QString MissingLineNote(const QString& employee, ItemKey item);

// Call it after lines were calculated from the gross wage. The payroll window settles their rounding in the same way.
void SettleWageRoundingOf(const CompanyMonth& month, const QStringList& employees);
