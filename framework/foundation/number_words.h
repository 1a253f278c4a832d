#pragma once

#include "platform/runtime/text.h"

// Write numbers in words, in Turkish and English without blanks, so that nothing can be inserted: 1234 is
// BİNİKİYÜZOTUZDÖRT. Numbers from 1E15 on raise an error.

// With `decimals` above 0, the fraction follows the decimal separator and is read as a whole number: (2, 12.5) is
// ONİKİ,ELLİ. Otherwise the number is rounded. In an Azerbaijani session the words are Azerbaijani.
QString NumberToTurkishWords(int decimals, double value);
// Writes 1234 as OneThousandTwoHundredThirtyFour, and 0 as an empty text. `decimalWords` adds the fraction, which is
// read digit by digit when `decimals` is 0.
QString NumberToEnglishWords(bool decimalWords, int decimals, double value);
// Writes an amount with the session's currency units: "BİNİKİYÜZELLİ TL YETMİŞBEŞ Kr". Without a fraction the text ends
// with a blank.
QString AmountToTurkishWords(double value);

// Writes a number with thousand separators. -1 `decimals` means as many as needed. With 0 `decimals`, a value of 0
// gives an empty text unless `showZero` is set.
QString FormatWithDecimals(int decimals, bool showZero, bool zeroPad, double value);
