#pragma once

#include "module/accounting/staged_journal.h"

// Stages all journal lines of one employee: his costs, his deductions, and what the company owes for him. Their sum is
// 0.
void StageEmployee(StagedJournal& journal, const TransferredPayroll& payroll, const TransferOptions& options,
                   const TransferredEmployee& employee);
