#pragma once

#include "framework/foundation/lookups.h"

// Shows a look-up with a column of ticks. Returns the ticked values of its first column, separated by ";". The values
// in `lookup.values` are ticked at first.
QString PickSeveralValues(const TLookup& lookup);
