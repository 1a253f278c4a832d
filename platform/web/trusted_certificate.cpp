#include "platform/web/trusted_certificate.h"

#include <mutex>
#include <utility>

namespace {

std::mutex mutex;
QByteArray currentCertificate;

QByteArray ReplaceCurrent(QByteArray pem) {
    const std::lock_guard lock(mutex);
    return std::exchange(currentCertificate, std::move(pem));
}

}  // namespace

TrustedCertificate::TrustedCertificate(QByteArray pem) : before_(ReplaceCurrent(std::move(pem))) {}

TrustedCertificate::~TrustedCertificate() { ReplaceCurrent(before_); }

QByteArray TrustedCertificate::Current() {
    const std::lock_guard lock(mutex);
    return currentCertificate;
}
