#pragma once

#include "platform/runtime/date_time.h"

class TDataSet;

// The employee's year of service for remissions that shrink each year, counted in years of 365 days. When it changes
// within the month, `days` are shared out: those before the anniversary belong to the result, those after to the next.
int GetIncentiveServiceYear(const QString& Isyeri, const QString& SicilNo, double& days, TDateTime start,
                            double& daysBefore, double& daysAfter, double premiumBase, int Yil, int Ay);

// The wage that a difference payroll adds to that of an earlier month.
double GetWageDifference(const QString& Isyeri, const QString& SicilNo, int SimdikiYil, int SimdikiAy, int FarkYil,
                         int FarkAy);

// The company's agreement that a missing value counts as yes.
bool IsZeroAndYedek12E(const TDataSet& query, double value);
// Law codes whose employees have a premium document of their own.
bool IsPremiumDocLawCode(QStringView lawCode);
