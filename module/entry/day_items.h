#pragma once

#include "module/common/months.h"

struct puantaj_record;

// Day items: earnings and allowances whose value is a number of the employee's days or the result of a formula.

bool HasDayItems(const CompanyMonth& month, const QString& wageCode);
// Writes value, amount and net into the lines of the day items if the user may change them. An amount that was grossed
// up for its net stays grossed up. `SicilAy` is the employee-month with its card and wage code. The month is not
// calculated again.
void CalculateDayItems(const TDataSet& SicilAy, const puantaj_record& pj, const TDataSet& Sirket);

// The employee's days of the given `kind`, a letter of column GUNHES. Some kinds also count earlier months: `months` in
// all, including this one.
double GunBazi(char kind, int months, const EmployeeMonth& month, const puantaj_record& pj);
// Whether the item's value is in hours instead of days, since it is paid by the unit of the wage and this employee is
// paid by the hour.
bool CountsDaysInHours(const TDataSet& item, const TDataSet& SicilAy);
Raw OncekiAylarKosulu(const YearMonth& month, int months);
