#pragma once

#include "module/engine/days/employed_days.h"

// The missing premium days of an employee-month, and the SGK's code for their reason.
struct MissingDays {
    double days = 0;
    QString reason;
};
MissingDays GetMissingDayReason(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay);
// Counts the leave from `first` up to the day before `last`. With `withPaidLeave`, paid leave counts as missing, too,
// since some remissions leave it to another document. A company that declares its actual leave has no such document, so
// there it doesn't count.
MissingDays GetLeaveReasonCode(const QString& Isyeri, const QString& SicilNo, TDateTime first, TDateTime last,
                               bool withPaidLeave = true);

// Returns the column with the date from which the employee's service counts for leave.
QString GetLeaveBaseDateField(const TDataSet& KodPrm);
bool IsDateSetNotAfterMonthStart(int Yil, int Ay, TDateTime date);

// Whether the human-resources module keeps the leave data.
bool IsHRLeaveModuleOn();
bool HasIKIZINSetting();
bool IsTblSicizinMissing();

// The company's leave month and its current payroll month, and whether the payroll month has reached the leave month.
struct LeavePeriod {
    int IzinYil = 0;
    int IzinAy = 0;
    int SimdikiAy = 0;
    int SimdikiYil = 0;
    bool reached = false;
};

LeavePeriod IsLeavePeriodReached(const QString& Isyeri);

double CountLeaveDays(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay, bool subtractHolidays);

// Returns 2 (didn't work) when the employee must be declared as not having worked during sick leave, else 0.
int CountAutoSickLeaveDays(const QString& SicilNo, int Ay, int Yil);
