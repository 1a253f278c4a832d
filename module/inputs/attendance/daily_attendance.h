#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"

// Transfers the current month's daily attendance to the payroll lines. `employeesSql` is a SELECT of SICILNO.

constexpr int AttendanceValue = 1, AttendanceRatio = 2;  // the values of GUNDEVAM.YEDEK5

// Chooses the attendance rows to sum. An empty field restricts nothing.
struct AttendanceFilter {
    std::optional<ItemKey> item;
    QString detail, shift, project;
    TDateTime first = 0, last = 0;  // 0 for no limit
};

// Replaces the value of each payroll line by the sum of its attendance values.
void SumAttendanceValues(BatchRun& run, const QString& employeesSql, const AttendanceFilter& filter);
// Adds up the days of an employee's lines of the same day type, and divides them among these lines again by their
// ratios.
void SpreadDaysByRatios(BatchRun& run, const QString& employeesSql);
