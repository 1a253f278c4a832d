#pragma once

#include "module/records/leave_entries.h"

// Leave entries that programs write by themselves: earned leave (H), and unused leave that is taken off the balance (K,
// a closing). Program 196 writes a closing to pay out the leave, and the closing of a month does it for employees who
// have left. What a clerk has entered in program 194 stays as it is.

// A condition for rows of SICIZIN: leave that was earned from `first` to `last`. In companies that don't work on
// Saturdays, some Saturdays are subtracted from earned leave, and the condition includes their rows. If no row shows
// when their leave was earned, because that was in another company, `otherDay` is used as the day.
Raw EarnedLeaveCondition(TDateTime first, TDateTime last, const Raw& otherDay = {u"NULL"_s});
void DeleteEarnedLeave(const EmployeeMonth& employee, TDateTime first, TDateTime last);

// A condition for rows of SICIZIN: the entry took unused leave off the balance when the month was closed, because the
// employee had left.
Raw ClosedWithMonthCondition();
// A condition for rows of IZINAY, the leave of the open month: the employee's unused leave was already paid out with
// another payroll item than `item`.
Raw PaidWithOtherItemCondition(QStringView row, ItemKey item);

// Takes `days` of unused leave off the employee's balance, so that the payroll can pay them out.
void CloseBalance(const EmployeeMonth& month, TDateTime day, double days);
// Whether unused leave was taken off the employee's balance in the month, by a program or by a clerk.
bool HasClosings(const EmployeeMonth& month);

// These functions work on the month's K entries that were written by programs.
void DeleteUnpaidClosings(const CompanyMonth& month, const Raw& employeesSql);
// Stores which payroll item pays out the employee's unused leave. Entries that already name an item keep it.
void StoreItemOfClosings(const EmployeeMonth& month, ItemKey item);
// Subtracts `days` from the leave that was paid out, also in the payroll lines that pay it. Call this if the employee
// was paid for more days than he had.
void ReduceClosings(const EmployeeMonth& month, double days);

// Adjusts leave to another exit date. Program 196 can pay out unused leave at the exit. If the new exit is in the same
// month, this payment moves to the new date. Otherwise it is cancelled, and the employee has the leave again. If the
// month of the old exit is closed, the payment stays as it is.
void MoveClosings(const EmployeeMonth& month, TDateTime exitBefore, TDateTime exit);
// Program 196 pays out the leave that the employee hasn't used when he leaves. If his other leave changes, this
// function adjusts the paid days, so that no leave is left. Call it after all other leave changes.
void SettleClosingAtExit(const EmployeeMonth& month, TDateTime exit);
