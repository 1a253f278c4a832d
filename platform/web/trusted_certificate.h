#pragma once

#include <QByteArray>

// Servers prove who they are against the authorities that this machine trusts; nothing switches that off. While one
// of these lives its certificate (PEM) is trusted in their place. For tests.
class TrustedCertificate {
public:
    explicit TrustedCertificate(QByteArray pem);
    ~TrustedCertificate();
    TrustedCertificate(const TrustedCertificate&) = delete;
    TrustedCertificate& operator=(const TrustedCertificate&) = delete;

    static QByteArray Current();  // empty for the machine's

private:
    QByteArray before_;
};
