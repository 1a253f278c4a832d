#pragma once

#include <QMetaEnum>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/text.h"

// Converts a number from a script to a value of an enumeration. Raises an error if the enumeration has no such value.
template <class Enum>
Enum EnumArgument(int ordinal) {
    if (!QMetaEnum::fromType<Enum>().valueToKey(ordinal)) throw ERangeError(u"Range check error"_s);
    return Enum(ordinal);
}
