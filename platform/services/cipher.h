#pragma once

#include <QByteArray>
#include <optional>

// AES in CBC mode with PKCS #7 padding. The key has 16, 24 or 32 bytes, the vector 16; others raise EConvertError.
QByteArray EncryptAesCbc(const QByteArray& plain, const QByteArray& key, const QByteArray& vector);
// Returns nothing when the padding shows that the bytes were encrypted with another key or vector. It doesn't always
// show that.
std::optional<QByteArray> DecryptAesCbc(const QByteArray& enciphered, const QByteArray& key, const QByteArray& vector);
