#pragma once

#include "platform/runtime/text.h"

// Rounding, writing and reading of numbers, the same for the whole suite.

// Rounds halves away from zero, by the decimal notation of the number: (2.345, 2) is 2.35, (-0.5, 0) is -1. Every
// amount of the payroll is rounded here. Numbers count with 15 digits and 8 decimals. From 1E18 on it raises
// EConvertError.
double RoundDecimal(double value, int decimals);

// Writes a number with thousand separators. With -1 decimals it has as many as needed, up to 8. `trimZeros` removes
// zeros at the end.
QString FormatFloatText(double value, int decimals, bool trimZeros = false);
// Writes a number for SQL and logs: without thousand separators, with the session's decimal character and at least one
// decimal.
QString FloatToDisplayStr(double value);

// Read a number as people type it, also with thousand separators. Return 0 when the text is no such number.
double TextToFloat(const QString& text);
int TextToInt(const QString& text);
