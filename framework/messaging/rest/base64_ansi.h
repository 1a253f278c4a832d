#pragma once

#include <QByteArray>

// Encodes into one line, with padding.
QByteArray Base64EncodeAnsi(const QByteArray& bytes);
// Ignores all characters that are not in the Base64 alphabet, and "=", too.
QByteArray Base64DecodeAnsi(const QByteArray& text);
