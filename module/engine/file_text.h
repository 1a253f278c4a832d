#pragma once

#include <QString>

// Fields of fixed width, as banks and the institution read them.

QString PadRightBlanks(const QString& text, int width);
// Right-aligned "1.234,50"; without thousand separators when it is too wide. 0 is blank unless forced.
QString FormatAmountField(int width, int decimals, bool force, double value);
// "000000001234.50"; decimals beyond the second are cut off.
QString FormatBankAmount(int width, bool withPoint, double value);
