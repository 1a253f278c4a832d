#pragma once

#include "module/records/leave_entries.h"

// Leave entries that programs write: earned leave (H), and closings (K), which take unused leave off the balance
// because program 196 pays it out or the employee has left. What a clerk has entered in program 194 stays as it is.

// Condition for rows of SICIZIN: earned leave (H) that a program added for a day from `first` to `last`, and the
// Saturdays (CMT) subtracted from it. After a transfer, these can be on the new card and their leave on the old one. To
// include them, pass the day on which that leave was earned as `otherDay`, an SQL expression.
Raw EarnedLeaveCondition(TDateTime first, TDateTime last, const Raw& otherDay = {u"NULL"_s});
void DeleteEarnedLeave(const EmployeeMonth& employee, TDateTime first, TDateTime last);

// Condition for rows of SICIZIN: a leaver's unused leave that the closing of a month took off his balance, and that
// hasn't been paid out since.
Raw ClosedWithMonthCondition();
// Condition for rows of IZINAY: the unused leave was already paid out with another payroll item than `item`.
Raw PaidWithOtherItemCondition(QStringView row, ItemKey item);

// Takes `days` of unused leave off the employee's balance, so that the payroll can pay them out.
void CloseBalance(const EmployeeMonth& month, TDateTime day, double days);
// Whether unused leave was taken off the employee's balance in the month, by a program or by a clerk.
bool HasClosings(const EmployeeMonth& month);

// These functions work on the month's closed leave (K entries), except for entries that a clerk has typed.
void DeleteUnpaidClosings(const CompanyMonth& month, const Raw& employeesSql);
// Stores which payroll item pays out the employee's unused leave. Entries that already name an item keep it.
void StoreItemOfClosings(const EmployeeMonth& month, ItemKey item);
// Reduces the paid-out leave and its payroll lines by `days`, because the employee didn't have so much leave.
void ReduceClosings(const EmployeeMonth& month, double days);

// Adjusts leave to another exit date. If program 196 paid out leave at the old exit in the open month, the payment
// moves to the new exit, or is cancelled if that is in another month.
void MoveClosings(const EmployeeMonth& month, TDateTime exitBefore, TDateTime exit);
// Adjusts the days that program 196 paid out at the exit, so that no leave is left. Call this after changing leave.
void SettleClosingAtExit(const EmployeeMonth& month, TDateTime exit);
