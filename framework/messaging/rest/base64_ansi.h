#pragma once

#include <QByteArray>

// One line, with its padding.
QByteArray Base64EncodeAnsi(const QByteArray& bytes);
// Whatever is not of the alphabet is passed over, "=" too.
QByteArray Base64DecodeAnsi(const QByteArray& text);
