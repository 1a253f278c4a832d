#pragma once

#include "module/inputs/files/text_import.h"
#include "module/inputs/line_writes.h"

struct ValuesOptions {
    ItemKey item;
    QChar separator = u' ';
    bool isValue = false;  // fills the payroll line's value, otherwise its amount
    Wage wage = Wage::Gross;
    bool checksDays = false;
    bool includesOtherCompanies = false;
};

// Imports lines with company, employee and a number, all for one item of the current month. With `checksDays`, values
// that give an employee more days than he is employed are returned as a list.
QStringList ImportValues(BatchRun& run, TextImport& file, const ValuesOptions& options);
