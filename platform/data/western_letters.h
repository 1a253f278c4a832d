#pragma once

#include <QString>

// A server with the Western code page stores Ğ ğ İ ı Ş ş as Ð ð Ý ý Þ þ, which have the same codes there.
QString WithWesternLetters(const QString& text);
QString WithTurkishLetters(const QString& text);
