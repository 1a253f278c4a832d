#pragma once

#include "platform/runtime/text.h"

// Numbers in words, written as one so that nothing can be put between them: 1234 is BİNİKİYÜZOTUZDÖRT. Below 1E15;
// larger ones are an error.

// With decimals above 0 a fraction follows the decimal separator, read as a whole number: (2, 12.5) is ONİKİ,ELLİ.
// Otherwise the number is rounded. Azerbaijani where that is the session's language.
QString NumberToTurkishWords(int decimals, double value);
// OneThousandTwoHundredThirtyFour; nothing for 0. Without a number of decimals a fraction is read digit by digit.
QString NumberToEnglishWords(bool decimalWords, int decimals, double value);
// With the session's units: "BİNİKİYÜZELLİ TL YETMİŞBEŞ Kr". One without a fraction ends with a blank.
QString AmountToTurkishWords(double value);

// Grouped. Without decimals a 0 is nothing unless it is to be shown; -1 decimals are as many as are needed.
QString FormatWithDecimals(int decimals, bool showZero, bool zeroPad, double value);
