#pragma once

#include <QByteArray>

// For tests: while such an object exists, this certificate (PEM) is trusted instead of the authorities that the machine
// trusts. Certificates of servers are always checked; nothing switches that off.
class TrustedCertificate {
public:
    explicit TrustedCertificate(QByteArray pem);
    ~TrustedCertificate();
    TrustedCertificate(const TrustedCertificate&) = delete;
    TrustedCertificate& operator=(const TrustedCertificate&) = delete;

    static QByteArray Current();  // empty when the machine's authorities are trusted

private:
    QByteArray before_;
};
