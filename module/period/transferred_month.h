#pragma once

#include <functional>

#include "module/common/months.h"
#include "module/engine/calculation/puantaj_record.h"

// The payroll's side of an employee's transfer. The new record must have its card and its entry by then.
struct TransferredMonth {
    EmployeeMonth from;  // the last month of the old record
    EmployeeMonth to;    // the current month of the new company
    bool worksInOld;     // in the old record's month; it may have been opened before his exit was known

    // What the new record has paid in the month already: he left it there and comes back. Ask before anything changes.
    std::optional<puantaj_record> PaidBefore(TDateTime entry) const;
    void CopyEmployeeMonth() const;
    void CreateLines() const;
    // Leaves the old month the days up to that one.
    void CutOldMonth(TDateTime exit) const;
    // What his debts take of his last pay there.
    void DeductDebts(TDateTime entry) const;
    // What the old month adds to the year's bases, and what it carries over the premium ceiling.
    void CarryOver(const std::optional<puantaj_record>& paidBefore) const;
    // Of an agreed net. That of the old record was found by the taxes of another month.
    void FindGross() const;
    // In the old company or the new one, which may have assigned those of its month already, or do so later.
    void PayAllowancesByDays(const EmployeeMonth& month) const;
    // Those of the year alone; returns the old month, calculated. `own` is what the old record had taken along of this
    // month's pay in the new one, which counts that itself.
    puantaj_record CarryBases(const puantaj_record& own) const;
    void WriteHistory() const;
};

// For who came from another record of the group and has no closed month here yet, once his entry has moved: what he
// brings of the year and of the shared month goes by it, and by what the old record pays now. False for everybody else.
bool CarryBasesAgain(const EmployeeMonth& to, TDateTime entry);
