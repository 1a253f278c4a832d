/*
 * Declares yearly insurance sums that are read through the caller's query.
 */
#pragma once

#include <QString>

class TXQuery;

double GetYearlyInsuranceExemptionLimit(TXQuery& query, const QString& Isyeri);

double SumDirectExpensesOfYear(TXQuery& query, const QString& Isyeri, const QString& SicilNo);
