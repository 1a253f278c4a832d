#pragma once

#include "framework/foundation/lookups.h"
#include "module/common/months.h"

class TWinControl;

// What the user picked; empty when he gave up.
QString Pick(const TLookup& lookup);
// The edit gets the focus, and what was picked as if it had been typed. False when nothing was.
bool PickInto(TWinControl& edit, const TLookup& lookup);

// The look-ups that many windows have. One that wants another title or restriction changes its copy.
TLookup EmployeeLookup();  // of the current company, with the day on which they left
TLookup WageCodeLookup(const CompanyMonth& month);
TLookup ItemLookup(int type);  // all that have a name
