#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"
#include "module/records/leave_entries.h"

// Writes leave into the payroll lines of the company's current month. `employeesSql` is a SELECT of SICILNO.

// The days of the leave that count in the month. Each month but the last has its working days. The last month has the
// rest, so that all months together pay exactly the days that the balance has lost.
double LeaveDaysInMonth(const Leave& leave, const CompanyMonth& month);

struct LeaveItems {
    std::optional<ItemKey> taken;   // for leave that was taken; none: the first item of leave days in each wage code
    std::optional<ItemKey> closed;  // item for leave that was closed; none leaves it out
};
void WriteLeaveIntoPayroll(BatchRun& run, const QString& employeesSql, const LeaveItems& items);

// Closes positive leave balances: those of employees who leave in this month, or of all who haven't left before it.
// With `item`, the days are paid out, also those of a balance that was closed without payment.
void CloseLeave(BatchRun& run, const QString& employeesSql, bool leaversOnly, std::optional<ItemKey> item);
