#pragma once

#include "module/common/months.h"

struct puantaj_record;

// Earnings and allowances whose value is a count of the employee's days, or what a formula makes of them.

bool HasDayItems(const CompanyMonth& month, const QString& wageCode);
// Writes value, amount and net of their lines, where the user may. An amount that was made gross for its net stays so.
// SicilAy is the employee-month with his card and his wage code. The month is not calculated again.
void CalculateDayItems(const TDataSet& SicilAy, const puantaj_record& pj, const TDataSet& Sirket);

// The days of that kind, in so many months up to this one.
double GunBazi(char kind, int months, const EmployeeMonth& month, const puantaj_record& pj);
// Whether that employee's days stand in the item as hours: it pays by the unit of his wage.
bool CountsDaysInHours(const TDataSet& item, const TDataSet& SicilAy);
Raw OncekiAylarKosulu(const YearMonth& month, int months);
