#pragma once

#include "platform/runtime/date_time.h"

class TXQuery;

// Public holidays of the company's calendar, both ends included; Sundays among them don't count.
int CountPublicHolidays(const QString& Isyeri, TDateTime first, TDateTime last);
int CountPublicHolidaysOfMonth(const QString& Isyeri, int month, int year);

struct YearMonth {
    int month;
    int year;
};
// A month up to twelve months earlier or later.
YearMonth ShiftYearMonth(int month, int year, int delta);

QString GetMonthName(int month);  // empty outside 1 to 12
// "A" for 1, "AA" for 27, "ZZ" for 702.
QString GetExcelColumnName(int column);
// Exactly that wide.
QString PadRightOrCut(const QString& text, int width, QChar fill);

// Whether the company's month has come to its leave period.
struct LeavePeriod {
    int IzinYil = 0;
    int IzinAy = 0;
    int SimdikiAy = 0;
    int SimdikiYil = 0;
    bool reached = false;
};
LeavePeriod IsLeavePeriodReached(const QString& Isyeri);

// As the database compares, without blanks around.
int CompareTextForDb(const QString& a, const QString& b);

// The current company's shares by which costs are distributed: 37 rows, made when they are missing.
QString GetCostDistributionSQL();
void AddCostDistributionRows(TXQuery& query);
