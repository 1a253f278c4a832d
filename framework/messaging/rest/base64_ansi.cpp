/*
 * Converts bytes to Base64 text and back, skipping foreign characters when decoding.
 */
#include "framework/messaging/rest/base64_ansi.h"

QByteArray Base64EncodeAnsi(const QByteArray& bytes) { return bytes.toBase64(); }

QByteArray Base64DecodeAnsi(const QByteArray& text) {
    return QByteArray::fromBase64(text, QByteArray::IgnoreBase64DecodingErrors);
}
