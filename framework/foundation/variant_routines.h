#pragma once

#include "platform/runtime/variant.h"

// 0 for Null and for a text that is no integer, -1 for what has no text.
int VariantToInt(const Variant& value);
// Empty for Null.
QString VariantToText(const Variant& value);
// The default when there is no date in it, or one of 2001 or before. A default of -9999 means 1 January 1900.
TDateTime VariantToDateDef(const Variant& value, TDateTime defaultDate);
inline Variant IfThenVariant(bool condition, const Variant& a, const Variant& b) { return condition ? a : b; }

// Values that part the rows of branches: whole numbers and texts. Anything else is empty.
QString BranchValueToText(const Variant& value);
// The same as SQL: texts are quoted.
QString VariantToSQLText(const Variant& value);
