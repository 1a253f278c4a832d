#pragma once

#include "module/common/payroll_items.h"
#include "platform/runtime/date_time.h"

// Kinds of entry whose days are counted from their dates; the others hold what was typed.
constexpr char LeaveTaken = 'I';
constexpr char DaysMissed = 'E';
constexpr char LeavePaidOut = 'K';

struct LeaveEntry {
    QString company, employee;
    TDateTime start = 0;
    char kind = LeaveTaken;

    bool operator==(const LeaveEntry&) const = default;
};

struct LeaveDays {
    double workDays = 0;  // negative for leave that was taken, as the balance adds them up
    double weeklyHolidays = 0;
};

// Up to the day before the return, by the company's calendar.
LeaveDays CountLeave(const LeaveEntry& entry, TDateTime returnDate);
bool IsStored(const LeaveEntry& entry);
// False for a day in the midst of another entry of the employee; an entitlement covers no days.
bool IsDateFree(TDateTime date, const LeaveEntry& entry);
// Whether another entry lies between its dates: those days would count twice.
bool EnclosesAnotherEntry(const LeaveEntry& entry, TDateTime returnDate);
// Of a row with ISYERI, SICILNO and CIKISTAR: whether he left for another company, which got his balance.
Raw TransferredLeaveCondition(QStringView row);
// The item into whose line program 196 has paid a balance that it closed; none while it is unpaid.
ItemKey ItemOfPaidOutLeave(const TDataSet& entry);
void AddMissingDayReason(const QString& code);  // unless it is there
