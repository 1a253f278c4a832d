#pragma once

#include "framework/foundation/lookups.h"
#include "module/common/months.h"

class TWinControl;

// Opens the look-up and returns what the user picked, or an empty text when he cancelled.
QString Pick(const TLookup& lookup);
// Opens the look-up and enters what was picked into the edit, as if it had been typed. False when nothing was picked.
bool PickInto(TWinControl& edit, const TLookup& lookup);

// The look-ups that many windows use. A window that needs another title or restriction changes its copy.
TLookup EmployeeLookup();  // of the current company, with their exit dates
TLookup WageCodeLookup(const CompanyMonth& month);
TLookup ItemLookup(int type);  // all items of that kind that have a name
