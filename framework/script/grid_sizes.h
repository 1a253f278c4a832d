#pragma once

#include "platform/runtime/exceptions.h"
#include "platform/runtime/text.h"

// A grid makes all the columns and rows that it is told to have, or that lie before a cell, in one go that no time
// limit can stop. A script's slip of the pen must not ask for two thousand millions.

inline int CheckCount(int count, int maxCount) {
    if (count > maxCount) throw ERangeError(u"Range check error"_s);
    return count;
}
inline int CheckColumnCount(int count) { return CheckCount(count, 4096); }
inline int CheckRowCount(int count) { return CheckCount(count, 1 << 20); }
