#include "platform/services/file_signer.h"

#include <openssl/cms.h>
#include <openssl/pkcs12.h>

#include <QFile>

#include "platform/runtime/exceptions.h"
#include "platform/services/whole_file.h"

namespace {

template <class Object, class Result>
auto MakeOwningPointer(Object* object, Result (*release)(Object*)) {
    return std::unique_ptr<Object, Result (*)(Object*)>(object, release);
}

auto OpenForReading(const QString& fileName) {
    auto file = MakeOwningPointer(BIO_new_file(QFile::encodeName(fileName).constData(), "rb"), BIO_free);
    if (!file) throw EStreamError(fileName + u" okunamadı."_s);
    return file;
}

}  // namespace

struct FileSigner::Key {
    EVP_PKEY* secret = nullptr;
    X509* certificate = nullptr;
    STACK_OF(X509) * chain = nullptr;

    ~Key() {
        EVP_PKEY_free(secret);
        X509_free(certificate);
        sk_X509_pop_free(chain, X509_free);
    }
};

FileSigner::FileSigner(const QString& keyFile, const QString& password) : key_(std::make_unique<Key>()) {
    const auto bundle = MakeOwningPointer(d2i_PKCS12_bio(OpenForReading(keyFile).get(), nullptr), PKCS12_free);
    if (!bundle ||
        !PKCS12_parse(bundle.get(), password.toUtf8().constData(), &key_->secret, &key_->certificate, &key_->chain) ||
        !key_->secret || !key_->certificate)
        throw EStreamError(u"İmza dosyası bozuk ya da şifresi yanlış. Sistem yöneticinize başvurunuz."_s);
}

FileSigner::~FileSigner() = default;

void FileSigner::SignFile(const QString& fileName) const {
    const auto signature = MakeOwningPointer(CMS_sign(key_->certificate, key_->secret, key_->chain,
                                                      OpenForReading(fileName).get(), CMS_DETACHED | CMS_BINARY),
                                             CMS_ContentInfo_free);
    const int size = signature ? i2d_CMS_ContentInfo(signature.get(), nullptr) : 0;
    if (size <= 0) throw EStreamError(u"İmza oluşturulamadı."_s);
    QByteArray bytes(size, Qt::Uninitialized);
    auto* end = reinterpret_cast<unsigned char*>(bytes.data());
    i2d_CMS_ContentInfo(signature.get(), &end);
    WriteWholeFile(fileName + u".p7s"_s, bytes);
}
