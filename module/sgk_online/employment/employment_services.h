#pragma once

#include <functional>
#include <span>

#include "module/sgk_online/employment/employment_records.h"

class TExcelWriter;

// Sends entries and exits to the institution, one employee in each call. Each answer goes into the log table and into
// the result columns of the batch's spreadsheet.

struct EmploymentBatch {
    QString filePrefix;  // of the file with the findings
    YearMonth month;
    TExcelWriter& sheet;  // as WriteEmploymentSheet left it
    std::function<void(const QString&)> show;
};

struct BatchOutcome {
    QString findingsFile;  // when there is one, nothing was sent
    int acceptedCount = 0;
    int refusedCount = 0;
    QString reasonOfInterruption;  // at which row the batch ended, and why
};

// They raise only before anything is sent: for a company without credentials, a missing setting, a file.
BatchOutcome SendEmploymentEntries(std::span<const zelSrvEmpInRec> entries, const EmploymentBatch& batch);
BatchOutcome SendEmploymentExits(std::span<const zelSrvEmpOutRec> exits, const EmploymentBatch& batch);
