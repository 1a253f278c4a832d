#pragma once

#include "module/common/months.h"

class TDataSet;

// The collected part of a debt is what the months before the company's current month deducted for it. When the company
// moves to another month, this books the instalments of the months between, or removes them on the way back. So a month
// that is closed again counts once.
void AdjustCollectedDebts(const CompanyMonth& from, YearMonth to);

// Call this after an employee's debts were copied to his new card. The old card keeps what its open month deducts, and
// the new one owes the rest.
void HandOverDebts(const EmployeeMonth& from, const EmployeeMonth& to);
// After the new card was deleted, lets the old card owe the whole debt again.
void RestoreDebts(const EmployeeMonth& record);

// The debt kept in the employee month itself (column BORCU), less the month's instalment, and the next instalment.
struct WageDebt {
    double owed = 0, instalment = 0;
};
WageDebt RemainingWageDebt(const EmployeeMonth& month, const TDataSet& SicilAy);
