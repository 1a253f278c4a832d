#pragma once

#include <QStringList>

#include "module/common/months.h"

// One for each company of those employees that works in another month, and so is left out. The select gives ISYERI.
QStringList NotesOnCompaniesInOtherMonths(YearMonth month, const QString& employees);
