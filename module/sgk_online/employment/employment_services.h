#pragma once

#include <functional>
#include <span>

#include "module/sgk_online/employment/employment_records.h"

class TExcelWriter;

// Sends entries and exits to SGK, one employee in each call. Each answer is stored in the log table and in the result
// columns of the batch's spreadsheet.

struct EmploymentBatch {
    QString filePrefix;  // beginning of the name of the file that lists the errors
    YearMonth month;
    TExcelWriter& sheet;  // already filled by WriteEmploymentSheet
    std::function<void(const QString&)> show;
};

struct BatchOutcome {
    QString findingsFile;  // lists errors in the records; if it exists, nothing was sent
    int acceptedCount = 0;
    int refusedCount = 0;
    QString reasonOfInterruption;  // the row at which sending stopped, and why
};

// Both throw only before anything is sent: when a company has no SGK credentials, a setting is missing or a file can't
// be written.
BatchOutcome SendEmploymentEntries(std::span<const zelSrvEmpInRec> entries, const EmploymentBatch& batch);
BatchOutcome SendEmploymentExits(std::span<const zelSrvEmpOutRec> exits, const EmploymentBatch& batch);
