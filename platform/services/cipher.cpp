#include "platform/services/cipher.h"

#include <openssl/evp.h>

#include <memory>

#include "platform/runtime/exceptions.h"

namespace {

const EVP_CIPHER* CipherFor(const QByteArray& key, const QByteArray& vector) {
    if (vector.size() == 16) {
        if (key.size() == 16) return EVP_aes_128_cbc();
        if (key.size() == 24) return EVP_aes_192_cbc();
        if (key.size() == 32) return EVP_aes_256_cbc();
    }
    throw EConvertError(u"A cipher key or vector has the wrong length"_s);
}

const uchar* UnsignedBytes(const QByteArray& bytes) { return reinterpret_cast<const uchar*>(bytes.constData()); }

std::optional<QByteArray> Run(bool encrypt, const QByteArray& input, const QByteArray& key, const QByteArray& vector) {
    const EVP_CIPHER* const cipher = CipherFor(key, vector);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    QByteArray output(input.size() + EVP_MAX_BLOCK_LENGTH, Qt::Uninitialized);
    auto* const out = reinterpret_cast<uchar*>(output.data());
    int written = 0;
    int last = 0;
    const bool done =
        EVP_CipherInit_ex(context.get(), cipher, nullptr, UnsignedBytes(key), UnsignedBytes(vector), encrypt) &&
        EVP_CipherUpdate(context.get(), out, &written, UnsignedBytes(input), int(input.size())) &&
        EVP_CipherFinal_ex(context.get(), out + written, &last);
    if (!done) return std::nullopt;
    output.truncate(written + last);
    return output;
}

}  // namespace

QByteArray EncryptAesCbc(const QByteArray& plain, const QByteArray& key, const QByteArray& vector) {
    return Run(true, plain, key, vector).value();
}

std::optional<QByteArray> DecryptAesCbc(const QByteArray& enciphered, const QByteArray& key, const QByteArray& vector) {
    return Run(false, enciphered, key, vector);
}
