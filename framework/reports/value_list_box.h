#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

// Lets the user tick up to a thousand of the values in a column of the look-up's table. Returns them as he would type
// them, or nothing if he cancels.
std::optional<QStringList> PickValues(const TLookup& lookup, const TLookupColumn& column, const QStringList& ticked);

// Converts a value of a look-up to what the user would type. Numbers lose their thousand separators, which a
// restriction would read as decimal separators.
QString TypedValueOf(TFieldType type, const QString& shown);
