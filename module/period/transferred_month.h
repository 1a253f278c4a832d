#pragma once

#include <functional>

#include "module/common/months.h"

struct puantaj_record;

// The payroll's side of an employee's transfer. The new record must have its card and its entry by then.
struct TransferredMonth {
    EmployeeMonth from;  // the last month of the old record
    EmployeeMonth to;    // the current month of the new company
    bool worksInOld;     // in the old record's month; it may have been opened before his exit was known

    void CopyEmployeeMonth() const;
    void CreateLines() const;
    // Leaves the old month the days up to that one.
    void CutOldMonth(TDateTime exit) const;
    // Of his debts, where that hasn't been done yet.
    void DeductInstalments() const;
    // What the old month adds to the year's bases, and what it carries over the premium ceiling.
    void CarryOver() const;
    puantaj_record CarryBases() const;  // those of the year alone; the old month, calculated
    void WriteHistory() const;
};

// For who came from another record of the group and has no closed month here yet, once his entry has moved to another
// month: what he brings of the year and of the shared month goes by it. False for everybody else.
bool CarryBasesAgain(const EmployeeMonth& to, TDateTime entry);
