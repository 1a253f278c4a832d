#pragma once

#include <QMetaEnum>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/text.h"

// Scripts give a value of an enumeration as its number. One that it has no name for is refused.
template <class Enum>
Enum EnumArgument(int ordinal) {
    if (!QMetaEnum::fromType<Enum>().valueToKey(ordinal)) throw ERangeError(u"Range check error"_s);
    return Enum(ordinal);
}
