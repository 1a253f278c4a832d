#pragma once

#include <vector>

#include "platform/runtime/text.h"

using NamedValues = std::vector<std::pair<QString, QString>>;

// Signs requests by OAuth 1.0 (RFC 5849).
struct OAuth1Signer {
    bool isPlainText = false;  // otherwise HMAC-SHA1
    QString consumerKey, consumerSecret, token, tokenSecret;

    // The value of the Authorization header. `fields` are the fields of a form in the body, not encoded.
    QString Authorization(const QString& method, const QString& url, const NamedValues& fields) const;
    QString Authorization(const QString& method, const QString& url, const NamedValues& fields, qint64 timestamp,
                          const QString& nonce) const;
};
