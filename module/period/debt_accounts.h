#pragma once

#include "module/common/months.h"

// What has been collected of a debt is what the months before the company's current one deducted for it. So when the
// company goes to another month, the instalments of the months between are booked, or taken back: a month that is
// closed again counts once.
void MoveDebtsTo(const CompanyMonth& from, YearMonth to);

// After the debts were copied to an employee's new record. The old one keeps what its open month deducts, the new one
// owes the rest.
void HandOverDebts(const EmployeeMonth& from, const EmployeeMonth& to);
