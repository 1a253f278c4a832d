#pragma once

#include "module/common/months.h"

class TDataSet;

// What has been collected of a debt is what the months before the company's current one deducted for it. So when the
// company goes to another month, the instalments of the months between are booked, or taken back: a month that is
// closed again counts once.
void AdjustCollectedDebts(const CompanyMonth& from, YearMonth to);

// After the debts were copied to an employee's new record. The old one keeps what its open month deducts, the new one
// owes the rest.
void HandOverDebts(const EmployeeMonth& from, const EmployeeMonth& to);
// When that new record is gone again, the old one owes the whole.
void RestoreDebts(const EmployeeMonth& record);

// The debt that stands in an employee-month itself (BORCU), once its instalments are taken off, and the next
// instalment.
struct WageDebt {
    double owed = 0, instalment = 0;
};
WageDebt RemainingWageDebt(const EmployeeMonth& month, const TDataSet& SicilAy);
