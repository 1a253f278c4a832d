#include "platform/services/cipher.h"

#include <gtest/gtest.h>

#include "platform/runtime/exceptions.h"

TEST(Cipher, EncryptsPublishedExamplesAndDecryptsThem) {
    // The first block of the published examples for this mode (SP 800-38A, F.2.1 and F.2.5).
    const QByteArray vector = QByteArray::fromHex("000102030405060708090a0b0c0d0e0f");
    const QByteArray plain = QByteArray::fromHex("6bc1bee22e409f96e93d7e117393172a");
    const struct {
        QByteArray key, block;
    } cases[] = {
        {"2b7e151628aed2a6abf7158809cf4f3c", "7649abac8119b246cee98e9b12e9197d"},
        {"603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4", "f58c4c04d6e5f1ba779eabfb5f7bfbd6"},
    };
    for (const auto& [hex, block] : cases) {
        const QByteArray key = QByteArray::fromHex(hex);
        const QByteArray enciphered = EncryptAesCbc(plain, key, vector);
        EXPECT_EQ(enciphered.size(), 32);
        EXPECT_EQ(enciphered.first(16).toHex(), block);
        EXPECT_EQ(DecryptAesCbc(enciphered, key, vector), plain);
        EXPECT_EQ(DecryptAesCbc(enciphered.chopped(1), key, vector), std::nullopt);
        EXPECT_EQ(DecryptAesCbc(EncryptAesCbc({}, key, vector), key, vector), QByteArray(""));
    }
    EXPECT_THROW(EncryptAesCbc(plain, "short", vector), EConvertError);
    EXPECT_THROW(EncryptAesCbc(plain, vector, "short"), EConvertError);
}
