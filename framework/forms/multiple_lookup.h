#pragma once

#include "framework/foundation/lookups.h"

// A look-up with a column of ticks. The picked values of its first column, parted by ";"; those in `values` start
// ticked.
QString PickSeveralValues(const TLookup& lookup);
