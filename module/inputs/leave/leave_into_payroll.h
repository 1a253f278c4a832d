#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"

// Leave on its way into the lines of the company's current month. `employeesSql` is a select of SICILNO.

struct Leave {
    double days = 0;  // as the balance counts them, without the sign
    TDateTime start = 0;
    TDateTime returnDate = 0;  // the day after its last; 0 for an entry without one
};
// Each month but its last has the days that are neither Sundays nor holidays. The last has the rest, so that the months
// pay exactly what the balance has lost.
double LeaveDaysInMonth(const Leave& leave, const CompanyMonth& month);

struct LeaveItems {
    std::optional<ItemKey> taken;   // none for the first item of leave days in each wage code
    std::optional<ItemKey> closed;  // none to leave closed leave out
};
void WriteLeaveIntoPayroll(BatchRun& run, const QString& employeesSql, const LeaveItems& items);

// Brings positive balances to zero: of those who leave in this month, or of everybody who has not left before it. With
// an item, that pays the days, also those of a balance that was closed without one.
void CloseLeave(BatchRun& run, const QString& employeesSql, bool leaversOnly, std::optional<ItemKey> item);
