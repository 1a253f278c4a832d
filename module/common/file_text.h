#pragma once

#include <QString>

// Fields of fixed width for the files of banks and SGK.

QString PadRightBlanks(const QString& text, int width);
// Right-aligned "1.234,50"; without thousand separators when it is too wide. 0 is blank unless forced.
QString FormatAmountField(int width, int decimals, bool force, double value);
// "000000001234.50"; decimals beyond the second are cut off.
QString FormatBankAmount(int width, bool withPoint, double value);

// Pads or cuts the text to exactly `width` letters.
QString PadRightOrCut(const QString& text, int width, QChar fill);

// "0000000001234.50"
QString FormatAmountZeroPadded(int width, int decimals, QChar separator, double amount);

// Replaces Turkish letters by plain ones, also those of old DOS files.
QString ToAsciiText(QString text);

// "A" for 1, "AA" for 27, "ZZ" for 702.
QString GetExcelColumnName(int column);
