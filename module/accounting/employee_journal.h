#pragma once

#include "module/accounting/staged_journal.h"

// All lines of one employee: what he costs, what is withheld from him, and what the company owes for him. Their sum is
// 0.
void StageEmployee(StagedJournal& journal, const TransferredPayroll& payroll, const TransferOptions& options,
                   const TransferredEmployee& employee);
