#pragma once

#include <QStringList>

class TDataSet;
struct puantaj_record;

// The assignments by which an employee-month takes over a period that has been paid, so that the rest of the month is
// calculated on top of it.
QStringList CarriedOverPeriod(const TDataSet& SicilAy, const puantaj_record& Pj);

// Those of its columns that tell of earlier periods of this very month, and not of the year.
QStringList ColumnsOfEarlierPeriods();
