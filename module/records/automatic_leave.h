#pragma once

#include "module/records/leave_entries.h"

// Leave entries that programs write by themselves: earned leave (H), and closed balances (K). Program 196 closes a
// balance to pay its days, and the closing of a month does it for employees who have left. What a clerk has entered in
// program 194 stays as it is.

// The condition, for rows of SICIZIN, that leave was earned from `first` to `last`. It includes the Saturdays that came
// off that leave. `otherDay` is the day for Saturdays whose leave was earned in another company.
Raw EarnedLeaveCondition(TDateTime first, TDateTime last, const Raw& otherDay = {u"NULL"_s});
void DeleteEarnedLeave(const EmployeeMonth& employee, TDateTime first, TDateTime last);

// The condition, for rows of SICIZIN, that the closing of a month has closed the balance.
Raw ClosedWithMonthCondition();
// The condition, for rows of IZINAY, that program 196 or 195 has paid the closed balance with another item.
Raw PaidWithOtherItemCondition(QStringView row, ItemKey item);

// Closes a balance of the employee, for program 196.
void CloseBalance(const EmployeeMonth& month, TDateTime day, double days);
// Whether a balance of the employee was closed in the month, by a program or by a clerk.
bool HasClosings(const EmployeeMonth& month);

// These functions work on the balances that programs have closed in the month.
void DeleteUnpaidClosings(const CompanyMonth& month, const Raw& employeesSql);
// Stores the item with which the employee's closed balances are paid now.
void StoreItemOfClosings(const EmployeeMonth& month, ItemKey item);
// Takes days off the closed balances, and off the payroll lines that have paid them.
void ReduceClosings(const EmployeeMonth& month, double days);

// Adjusts leave to another exit date. What program 196 has closed moves with the exit if that stays within its month.
// Otherwise the employee gets the leave back.
void MoveClosings(const EmployeeMonth& month, TDateTime exitBefore, TDateTime exit);
// Closes what the moved exit has changed in the balance. Call it after all other leave entries are written.
void SettleClosingAtExit(const EmployeeMonth& month, TDateTime exit);
