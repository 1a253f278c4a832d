#pragma once

#include "module/accounting/transfer_options.h"
#include "module/common/batch_run.h"

BatchJob VoucherTransferJob();

// Converts a company's payroll to journal lines and posts them to its books, where they replace an earlier transfer of
// the same month. Must run inside a transaction of the run. The run's notes list the employees who were left out and
// the items without an account.
void MuhasebeAktar(BatchRun& run, const QString& company, const TransferOptions& options);
