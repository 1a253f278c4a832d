#pragma once

#include <QStringList>

#include "module/common/months.h"

// Returns a note for each company that is left out because its current month is another one. `employees` is a SELECT
// with ISYERI; other companies get no note.
QStringList NotesOnCompaniesInOtherMonths(YearMonth month, const QString& employees);
