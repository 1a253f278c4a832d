#pragma once

#include "module/inputs/files/text_import.h"

struct WageFileOptions {
    bool isNet = false;
    bool namesCompany = false;  // in the first field of each line
    std::function<bool(const QString& employee)> mayChangeKind;
};

// Lines of employee, wage kind and amount: for his current month, or for the card of one who has none. All questions
// are asked before anything is stored. Answers with the log, which has one line for each of the file.
QStringList ImportWages(BatchRun& run, TextImport& file, const WageFileOptions& options);
