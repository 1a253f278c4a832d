#pragma once

#include "platform/runtime/exceptions.h"
#include "platform/runtime/text.h"

// Checks the number of rows or columns before a script sets it. A grid creates all of them in one step that no time
// limit can stop, so a typing mistake must not create two billion rows.

inline int CheckCount(int count, int maxCount) {
    if (count > maxCount) throw ERangeError(u"Range check error"_s);
    return count;
}
inline int CheckColumnCount(int count) { return CheckCount(count, 4096); }
inline int CheckRowCount(int count) { return CheckCount(count, 1 << 20); }
