/*
 * Builds the OAuth Authorization header. The short overload supplies the current time and a random
 * nonce to the long one, which signs the oauth_ values together with the form fields and the
 * address's query. Form fields and query count only for the signature and are not repeated in the
 * header.
 */
#include "framework/messaging/rest/oauth1.h"

#include <QDateTime>
#include <QMessageAuthenticationCode>
#include <QUrl>
#include <QUuid>

namespace {

QString PercentEncode(const QString& text) { return QString::fromLatin1(QUrl::toPercentEncoding(text)); }
// "+" must become a blank before decoding; afterwards it could not be told from a real plus sent
// as %2B.
QString PercentDecode(QString text) { return QUrl::fromPercentEncoding(text.replace(u'+', u' ').toUtf8()); }

QString TextToSign(const QString& method, QUrl url, NamedValues values) {
    for (const QString& pair : url.query(QUrl::FullyEncoded).split(u'&', Qt::SkipEmptyParts))
        values.emplace_back(PercentDecode(pair.section(u'=', 0, 0)), PercentDecode(pair.section(u'=', 1)));
    for (auto& [name, value] : values) {
        name = PercentEncode(name);
        value = PercentEncode(value);
    }
    // The server computes the same text, so the order must not depend on the caller. Sorting
    // follows encoding because the encoded forms are what is compared.
    std::ranges::sort(values);
    QStringList pairs;
    for (const auto& [name, value] : values) pairs += name + u'=' + value;

    // A default port is left out: port 443 under https is signed as if none were given.
    if (url.port() == (url.scheme() == u"https" ? 443 : 80)) url.setPort(-1);
    if (url.path().isEmpty()) url.setPath(u"/"_s);
    const QString base =
        QString::fromLatin1(url.toEncoded(QUrl::RemoveQuery | QUrl::RemoveFragment | QUrl::RemoveUserInfo));
    // The pairs are encoded a second time here, so a blank in a value ends up as %2520.
    return method + u'&' + PercentEncode(base) + u'&' + PercentEncode(pairs.join(u'&'));
}

}  // namespace

QString OAuth1Signer::Authorization(const QString& method, const QString& url, const NamedValues& fields) const {
    return Authorization(method, url, fields, QDateTime::currentSecsSinceEpoch(),
                         QUuid::createUuid().toString(QUuid::Id128));
}

QString OAuth1Signer::Authorization(const QString& method, const QString& url, const NamedValues& fields,
                                    qint64 timestamp, const QString& nonce) const {
    NamedValues oauthValues = {{u"oauth_consumer_key"_s, consumerKey},
                               {u"oauth_nonce"_s, nonce},
                               {u"oauth_signature_method"_s, isPlainText ? u"PLAINTEXT"_s : u"HMAC-SHA1"_s},
                               {u"oauth_timestamp"_s, QString::number(timestamp)},
                               {u"oauth_version"_s, u"1.0"_s}};
    if (!token.isEmpty()) oauthValues.emplace_back(u"oauth_token"_s, token);

    // The "&" stays even without a token secret. This text is the whole signature for PLAINTEXT
    // and the key for HMAC-SHA1.
    QString signature = PercentEncode(consumerSecret) + u'&' + PercentEncode(tokenSecret);
    if (!isPlainText) {
        NamedValues all = oauthValues;
        all.insert(all.end(), fields.begin(), fields.end());
        signature = QString::fromLatin1(QMessageAuthenticationCode::hash(TextToSign(method, QUrl(url), all).toLatin1(),
                                                                         signature.toLatin1(), QCryptographicHash::Sha1)
                                            .toBase64());
    }
    oauthValues.emplace_back(u"oauth_signature"_s, signature);
    QStringList parts;
    for (const auto& [name, value] : oauthValues) parts += name + u"=\""_s + PercentEncode(value) + u'"';
    return u"OAuth "_s + parts.join(u", "_s);
}
