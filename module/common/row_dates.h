#pragma once

#include <cmath>

#include "platform/data/dataset.h"

// A date column as it is stored, and the same without its time of day.
inline TDateTime StoredDate(const TDataSet& row, QStringView column) { return row.FieldByName(column)->AsDateTime(); }
inline TDateTime StoredDay(const TDataSet& row, QStringView column) { return std::floor(StoredDate(row, column)); }

// Empty when there is no date.
inline QString DateText(TDateTime date) { return date > 0 ? DateToText(date) : QString(); }
