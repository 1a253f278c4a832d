#pragma once

#include <QString>

// A server of the Western code page keeps Ğ ğ İ ı Ş ş as Ð ð Ý ý Þ þ, which have their places there.
QString WithWesternLetters(const QString& text);
QString WithTurkishLetters(const QString& text);
