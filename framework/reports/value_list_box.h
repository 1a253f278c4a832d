#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

// Lets the user tick up to a thousand of the values that a column of the look-up's table holds. They are written as he
// would type them; nothing when he cancels.
std::optional<QStringList> PickValues(const TLookup& lookup, const TLookupColumn& column, const QStringList& ticked);

// Of a value as a look-up shows it: numbers lose their thousand separators, which a restriction takes for the decimal
// one.
QString TypedValueOf(TFieldType type, const QString& shown);
