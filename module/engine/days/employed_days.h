#pragma once

#include "platform/runtime/date_time.h"

class TDataSet;

// Days of a month with the weekly and public holidays among them.
struct MonthDays {
    int days = 0;
    int sundays = 0;
    int holidays = 0;
};

// Over the spells of the entry and exit history that end in the reference date's month.
MonthDays CountEmploymentDaysInMonth(const QString& Isyeri, const QString& SicilNo, bool latestOnly,
                                     TDateTime reference);

// The days of the company's current month on which the employee is employed.
int CountEmployedDaysOfCurrentMonth(const TDataSet& Sirket, const QString& SicilNo, bool latestOnly, TDateTime GirisTar,
                                    TDateTime CikisTar);
