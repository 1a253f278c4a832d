#pragma once

#include "module/common/months.h"

// The payroll's side of an employee's transfer. The new record must have its card and its entry by then.
struct EmployeeTransfer {
    EmployeeMonth from;    // the last month of the old record
    EmployeeMonth to;      // the current month of the new company
    bool worksInOldMonth;  // in the old record's month; it may have been opened before his exit was known

    void CopyEmployeeMonth() const;
    void CreateLines() const;
    // Leaves the old month the days up to his exit.
    void RemoveDaysAfterExit() const;
    // What the old month adds to the year's bases, and what it carries over the premium ceiling.
    void CarryYearSums() const;
    // Of an agreed net. That of the old record was found by the taxes of another month.
    void CalculateGrossOfNet() const;
    void WriteHistory() const;
    // That he earns in the new company's month, which was opened without him.
    void AddEarnedLeave(TDateTime leftOn) const;
};
