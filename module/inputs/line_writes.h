#pragma once

#include <QSet>

#include "module/engine/lines/item_lines.h"

// What the tools that fill the month's payroll lines do alike. None of them makes or deletes a line.

// Those who have a line of the item, each by the DatabaseKey of his number.
QSet<QString> EmployeesWithLine(const CompanyMonth& month, ItemKey item);
QString MissingLineText(ItemKey item);
QString MissingLineNote(const QString& employee, ItemKey item);

// After lines were calculated from the gross wage, as the payroll window does it.
void SettleWageRoundingOf(const CompanyMonth& month, const QStringList& employees);
