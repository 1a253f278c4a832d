#pragma once

#include "platform/runtime/text.h"

// Numbers as the whole suite rounds, writes and reads them.

// Halves away from zero, on the decimal text of the number: (2.345, 2) is 2.35, (-0.5, 0) is -1. Every amount of the
// payroll is rounded here. Numbers count with 15 digits and 8 decimals; EConvertError from 1E18 on.
double RoundDecimal(double value, int decimals);

// With thousand separators. -1 decimals: as many as needed, up to 8. `trim` drops zeros at the end.
QString FormatFloatText(double value, int decimals, bool trimZeros = false);
// For SQL and logs: no thousand separators, the session's decimal character and at least one decimal.
QString FloatToDisplayStr(double value);

// What people type, thousand separators included. 0 when it is no number.
double TextToFloat(const QString& text);
int TextToInt(const QString& text);
