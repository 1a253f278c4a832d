#pragma once

#include "module/engine/days/employed_days.h"

// Why an employee-month has fewer than 30 premium days, as the institution's codes tell it.
struct MissingDays {
    double days = 0;
    QString reason;
};
MissingDays GetMissingDayReason(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay);
// Leave within a period of days, the last one excluded. Paid leave is only missing where a remission leaves it to
// another document, which a company that declares its actual leave doesn't have.
MissingDays GetLeaveReasonCode(const QString& Isyeri, const QString& SicilNo, TDateTime first, TDateTime last,
                               bool withPaidLeave = true);

// The employee's date from which leave seniority counts.
QString GetLeaveBaseDateField(const TDataSet& KodPrm);
bool IsDateSetNotAfterMonthStart(int Yil, int Ay, TDateTime date);

// Whether the human-resources module keeps the leave data.
bool IsHRLeaveModuleOn();
bool HasIKIZINSetting();
bool IsTblSicizinMissing();

// Whether the company's month has come to its leave period.
struct LeavePeriod {
    int IzinYil = 0;
    int IzinAy = 0;
    int SimdikiAy = 0;
    int SimdikiYil = 0;
    bool reached = false;
};

LeavePeriod IsLeavePeriodReached(const QString& Isyeri);

double CountLeaveDays(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay, bool subtractHolidays);

// 2 when the employee is to be declared as not having worked during sick leave, else 0.
int CountAutoSickLeaveDays(const QString& SicilNo, int Ay, int Yil);
