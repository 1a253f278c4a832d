#pragma once

#include "module/common/months.h"

// The payroll part of an employee's transfer. His new card and employment must be stored before these functions are
// called.
struct EmployeeTransfer {
    EmployeeMonth from;    // the last month on the old card
    EmployeeMonth to;      // the new company's current month
    bool worksInOldMonth;  // false when the exit was entered late and lies before `from`

    void CopyEmployeeMonth() const;
    void CreateLines() const;
    // Leaves only the days up to the exit in the old month.
    void RemoveDaysAfterExit() const;
    // Carries the year's sums, including those of the old month, and the amounts above the premium ceiling to the new
    // card.
    void CarryYearSums() const;
    // Calculates the gross of an agreed net wage again, since the old card's gross was found with the taxes of another
    // month.
    void CalculateGrossOfNet() const;
    void WriteHistory() const;
    // Adds the leave that he earns in the new company's current month, which was opened before he had a card there.
    void AddEarnedLeave(TDateTime leftOn) const;
};
