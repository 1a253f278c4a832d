#pragma once

#include <QByteArray>
#include <optional>

// AES in CBC mode with PKCS #7 padding. The key has 16, 24 or 32 bytes, the vector 16; others raise EConvertError.
QByteArray EncryptAesCbc(const QByteArray& plain, const QByteArray& key, const QByteArray& vector);
// Nothing when the bytes were not enciphered with this key and vector, as far as their padding shows it.
std::optional<QByteArray> DecryptAesCbc(const QByteArray& enciphered, const QByteArray& key, const QByteArray& vector);
