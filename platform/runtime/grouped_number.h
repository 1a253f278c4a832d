#pragma once

#include "platform/runtime/text.h"

// Whether the number has its thousand separators in the right places, or none at all. In "12.5", "0.125" and "1500.50"
// the point must be meant as a decimal point, so removing it would change the number.
bool IsGroupedByThousands(QStringView number);
