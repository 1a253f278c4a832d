#pragma once

#include "module/inputs/files/text_import.h"

struct WageFileOptions {
    bool isNet = false;
    bool namesCompany = false;  // each line begins with the company
    std::function<bool(const QString& employee)> mayChangeKind;
};

// Imports lines with employee, kind of wage and amount. The wage goes to the employee's current month, or to his card
// if he has no month. All questions are asked before anything is stored. Returns the log, which has one line for each
// line of the file.
QStringList ImportWages(BatchRun& run, TextImport& file, const WageFileOptions& options);
