#pragma once

#include "module/common/months.h"
#include "module/common/payroll_items.h"
#include "platform/runtime/date_time.h"

// Kinds of leave entries. The days of leave taken and of missing days are counted from the entry's dates; other kinds
// hold what was typed.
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
    double workDays = 0;  // negative for leave taken, since the balance is the sum of all entries
    double weeklyHolidays = 0;
};

// Counts the days up to the day before the return, by the company's calendar.
LeaveDays CountLeave(const LeaveEntry& entry, TDateTime returnDate);

struct Leave {
    double days = 0;  // days that the leave takes off the balance
    TDateTime start = 0;
    TDateTime returnDate = 0;  // the day after the last day of leave; 0 if the entry has no end
};
double CountLeaveUntil(const Leave& leave, const QString& company, TDateTime last);

// Divides leave that goes on beyond the exit into two entries. The entry after the exit gets 0 days, because the
// employee doesn't take this leave any more. JoinLeaveAtExit makes one entry of both again.
void SplitLeaveAtExit(const EmployeeMonth& employee, TDateTime exit);
// Gives the entry after the exit its days back. Call this if the employee takes this leave after all, for example
// because he returned on the next day.
void CountLeaveAfterExit(const EmployeeMonth& employee, TDateTime exit);
void JoinLeaveAtExit(const EmployeeMonth& employee, TDateTime exit);
// A condition for rows of SICIZIN: on the first day of the leave, the employee has left and hasn't returned to work.
Raw LeaveAfterExitCondition(QStringView row);

bool IsStored(const LeaveEntry& entry);
// Returns false for a day within another entry of the employee. Earned leave covers no days, so it doesn't matter here.
bool IsDateFree(TDateTime date, const LeaveEntry& entry);
bool HasLeaveBetween(const EmployeeMonth& employee, TDateTime first, TDateTime last);
// Whether another entry lies between this entry's dates, so that its days would count twice.
bool EnclosesAnotherEntry(const LeaveEntry& entry, TDateTime returnDate);
// The condition, for a row with ISYERI, SICILNO and CIKISTAR, that the employee went to another company, which took
// over his leave balance.
Raw TransferredLeaveCondition(QStringView row);
// The item on whose payroll line program 196 or 195 paid out a leave balance. Empty while the balance is unpaid.
ItemKey ItemOfPaidOutLeave(const TDataSet& entry);
void AddMissingDayReason(const QString& code);  // does nothing if the code exists
