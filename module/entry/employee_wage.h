#pragma once

#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/engine/lines/wage_scale.h"

// What belongs to the change of an employee's wage, whoever makes it.

// Why the protection of his scale row forbids these amounts; empty when it doesn't.
QString WageScaleRefusal(const TUcret& scale, double gross, double net, double currencyWage);

// His month with the daily hours of its wage code, as the engine takes it.
QString EmployeeMonthWithDailyHoursSql(const Raw& conditionOnSicilay);

// After the new wage is stored: the lines that depend on it follow.
void RecalculateWageLines(const EmployeeMonth& month, const TDataSet& Sirket, char previousKind);

// Tells those who want to hear of changed wages. The row is his month with the new wage.
void SendWageNotice(const TDataSet& SicilAy, const QString& name, double oldWage, const QString& oldKind);

// Empty for an unknown code.
QString CurrencyName(const QString& code);
