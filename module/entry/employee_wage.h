#pragma once

#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/engine/lines/wage_scale.h"

// Shared by the programs that change employees' wages.

// Why the employee's row of the wage scale forbids these amounts; empty when it allows them.
QString WageScaleRefusal(const TUcret& scale, double gross, double net, double currencyWage);

// Selects employee-months with the daily hours of their wage codes, as the engine needs them.
QString EmployeeMonthWithDailyHoursSql(const Raw& conditionOnSicilay);

// Mails the change to those who are registered for wage changes. `SicilAy` is the employee-month with the new wage.
void SendWageNotice(const TDataSet& SicilAy, const QString& name, double oldWage, const QString& oldKind);

// Empty for an unknown code.
QString CurrencyName(const QString& code);
