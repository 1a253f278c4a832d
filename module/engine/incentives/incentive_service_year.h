#pragma once

#include "platform/runtime/date_time.h"

class TDataSet;

// Returns the employee's year of service, counted in years of 365 days, for remissions that shrink each year. When the
// next year begins within the month, `days` are split: `daysBefore` belong to the returned year, `daysAfter` to the
// next.
int GetIncentiveServiceYear(const QString& Isyeri, const QString& SicilNo, double& days, TDateTime start,
                            double& daysBefore, double& daysAfter, double premiumBase, int Yil, int Ay);

// The raise that a difference payroll pays on the wage of the earlier month `FarkYil`/`FarkAy`.
double GetWageDifference(const QString& Isyeri, const QString& SicilNo, int SimdikiYil, int SimdikiAy, int FarkYil,
                         int FarkAy);

// Whether the employee gets the income tax that the state waives. If he has an agreed net wage (`value`), the employer
// keeps this tax.
bool IsZeroAndYedek12E(const TDataSet& query, double value);
