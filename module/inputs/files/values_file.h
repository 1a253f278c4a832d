#pragma once

#include "module/inputs/files/text_import.h"
#include "module/inputs/line_writes.h"

struct ValuesOptions {
    ItemKey item;
    QChar separator = u' ';
    bool isValue = false;  // otherwise the line's amount
    Wage wage = Wage::Gross;
    bool checksDays = false;
    bool includesOtherCompanies = false;
};

// Lines of company, employee and a number, all for one item of the current month. Answers with those who now have more
// days than they are employed.
QStringList ImportValues(BatchRun& run, TextImport& file, const ValuesOptions& options);
