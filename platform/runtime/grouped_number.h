#pragma once

#include "platform/runtime/text.h"

// Whether its separators of thousands, if it has any, stand where they can part thousands. "12.5", "0.125" and
// "1500.50" come from where the point parts the decimals: without it they would be other numbers.
bool IsGroupedByThousands(QStringView number);
