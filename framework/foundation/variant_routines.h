#pragma once

#include "platform/runtime/variant.h"

// Returns 0 for Null and for a text that is no integer, and -1 for a value that has no text, such as an array.
int VariantToInt(const Variant& value);
// Returns an empty text for Null.
QString VariantToText(const Variant& value);
// Returns the default when the value is no date, or a date before 2002. The default -9999 means 1 January 1900.
TDateTime VariantToDateDef(const Variant& value, TDateTime defaultDate);
inline Variant IfThenVariant(bool condition, const Variant& a, const Variant& b) { return condition ? a : b; }

// Writes a branch, which is a whole number or a text. Any other type gives an empty text.
QString BranchValueToText(const Variant& value);
// Writes the same for SQL, with texts in quotes.
QString VariantToSQLText(const Variant& value);
