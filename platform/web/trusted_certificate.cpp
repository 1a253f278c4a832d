#include "platform/web/trusted_certificate.h"

#include <mutex>
#include <utility>

namespace {

std::mutex mutex;
QByteArray current;

QByteArray Exchange(QByteArray pem) {
    const std::lock_guard lock(mutex);
    return std::exchange(current, std::move(pem));
}

}  // namespace

TrustedCertificate::TrustedCertificate(QByteArray pem) : before_(Exchange(std::move(pem))) {}

TrustedCertificate::~TrustedCertificate() { Exchange(before_); }

QByteArray TrustedCertificate::Current() {
    const std::lock_guard lock(mutex);
    return current;
}
