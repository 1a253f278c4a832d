#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"

// The daily attendance of the current month on its way into the payroll lines. `employeesSql` is a select of SICILNO.

constexpr int AttendanceValue = 1, AttendanceRatio = 2;  // YEDEK5

// What is left empty restricts nothing.
struct AttendanceFilter {
    std::optional<ItemKey> item;
    QString detail, shift, project;
    TDateTime first = 0, last = 0;  // 0 for no bound
};

// Each line gets the sum of its values, whatever it held.
void SumAttendanceValues(BatchRun& run, const QString& employeesSql, const AttendanceFilter& filter);
// The days that an employee's lines of one day type have together are shared among them anew, by their ratios.
void SpreadDaysByRatios(BatchRun& run, const QString& employeesSql);
