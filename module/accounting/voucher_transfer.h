#pragma once

#include "module/accounting/transfer_options.h"
#include "module/common/batch_run.h"

BatchJob VoucherTransferJob();

// Turns a company's payroll into journal lines and brings them into its books, in the place of an earlier transfer of
// the same month. Inside a transaction of the run. Who was left out, and what has no account, stands in the run's
// notes.
void MuhasebeAktar(BatchRun& run, const QString& company, const TransferOptions& options);
