#pragma once

#include "module/records/leave_entries.h"

// Leave entries that programs write by themselves: earned leave (H), and closed balances (K). Program 196 closes a
// balance to pay its days, and the closing of a month does it for employees who have left. What a clerk has entered in
// program 194 stays as it is.

// The condition for rows of SICIZIN with leave earned from `first` to `last`, or with Saturdays subtracted from it.
// `otherDay` is the day of earning for Saturdays whose leave was earned in another company.
Raw EarnedLeaveCondition(TDateTime first, TDateTime last, const Raw& otherDay = {u"NULL"_s});
void DeleteEarnedLeave(const EmployeeMonth& employee, TDateTime first, TDateTime last);

// The condition, for rows of SICIZIN, that the closing of a month has closed the balance.
Raw ClosedWithMonthCondition();
// The condition, for rows of IZINAY, that program 196 or 195 has paid the closed balance with another item than `item`.
Raw PaidWithOtherItemCondition(QStringView row, ItemKey item);

// Stores that program 196 has closed `days` of the employee's leave.
void CloseBalance(const EmployeeMonth& month, TDateTime day, double days);
// Whether a balance of the employee was closed in the month, by a program or by a clerk.
bool HasClosings(const EmployeeMonth& month);

// These functions work on the balances that programs have closed in the month.
void DeleteUnpaidClosings(const CompanyMonth& month, const Raw& employeesSql);
// Stores the item that pays the employee's closed leave, in those entries that have no item yet.
void StoreItemOfClosings(const EmployeeMonth& month, ItemKey item);
// Subtracts days from the closed leave, and from the payroll lines that have paid it.
void ReduceClosings(const EmployeeMonth& month, double days);

// Adjusts leave to another exit date. Leave that program 196 closed at the old exit moves to the new one within the
// month, otherwise the employee gets it back. If the month of the old exit is closed, this leave stays as it is.
void MoveClosings(const EmployeeMonth& month, TDateTime exitBefore, TDateTime exit);
// Adjusts what program 196 closed at the exit, so that no balance is left. Call it after all other leave changes.
void SettleClosingAtExit(const EmployeeMonth& month, TDateTime exit);
