#pragma once

#include "platform/runtime/exceptions.h"
#include "platform/runtime/text.h"

// A grid makes all the columns and rows that it is told to have, or that lie before a cell, in one go that no time
// limit can stop. A script's slip of the pen must not ask for two thousand millions.

inline int SaneCount(int count, int most) {
    if (count > most) throw ERangeError(u"Range check error"_s);
    return count;
}
inline int SaneColumns(int count) { return SaneCount(count, 4096); }
inline int SaneRows(int count) { return SaneCount(count, 1 << 20); }
