#include "platform/web/transfer.h"

#include "platform/web/trusted_certificate.h"

namespace {

CURL* NewHandle() {
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    CURL* const curl = started == CURLE_OK ? curl_easy_init() : nullptr;
    if (!curl) throw EWebError(u"Bağlantı kurulamadı. Sistem yöneticinize başvurunuz."_s);
    return curl;
}

QString Explanation(CURLcode result) {
    switch (result) {
        case CURLE_UNSUPPORTED_PROTOCOL:
        case CURLE_URL_MALFORMAT: return u"Sunucunun adresi geçersiz. Sistem yöneticinize başvurunuz."_s;
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_RESOLVE_PROXY: return u"Sunucu bulunamadı. İnternet bağlantınızı kontrol ediniz."_s;
        case CURLE_COULDNT_CONNECT: return u"Sunucuya bağlanılamadı. İnternet bağlantınızı kontrol ediniz."_s;
        case CURLE_OPERATION_TIMEDOUT: return u"Sunucu zamanında yanıt vermedi."_s;
        case CURLE_PEER_FAILED_VERIFICATION:
            return u"Sunucunun kimliği doğrulanamadı; bağlantı kurulmadı. Sistem yöneticinize başvurunuz."_s;
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_USE_SSL_FAILED: return u"Sunucuyla şifreli bağlantı kurulamadı. Sistem yöneticinize başvurunuz."_s;
        case CURLE_LOGIN_DENIED: return u"Sunucu kullanıcı adını veya şifreyi kabul etmedi."_s;
        default: return u"Sunucu işlemi tamamlamadı."_s;
    }
}

}  // namespace

WebTransfer::WebTransfer(const QString& address, const char* protocols, std::chrono::milliseconds timeLimit)
    : curl_(NewHandle(), curl_easy_cleanup) {
    Set(CURLOPT_ERRORBUFFER, detail_);
    SetText(CURLOPT_URL, address);
    Set(CURLOPT_PROTOCOLS_STR, protocols);
    Set(CURLOPT_NOSIGNAL, 1L);  // curl may not use signals, since workers call it, too
    Set(CURLOPT_TIMEOUT_MS, long(timeLimit.count()));
    Set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
    if (QByteArray pem = TrustedCertificate::Current(); !pem.isEmpty()) {
        curl_blob certificate{pem.data(), size_t(pem.size()), CURL_BLOB_COPY};
        Set(CURLOPT_CAINFO_BLOB, &certificate);
    }
}

void WebTransfer::SetList(CURLoption option, const QStringList& lines) {
    curl_slist* list = nullptr;
    for (const QString& line : lines) list = curl_slist_append(list, line.toUtf8().constData());
    lists_.emplace_back(list, curl_slist_free_all);
    Set(option, list);
}

void WebTransfer::SetLogin(const QString& user, const QString& password) {
    SetText(CURLOPT_USERNAME, user);
    SetText(CURLOPT_PASSWORD, password);
}

void WebTransfer::Run() { Check(curl_easy_perform(curl_.get())); }

int WebTransfer::Status() const {
    long status = 0;
    curl_easy_getinfo(curl_.get(), CURLINFO_RESPONSE_CODE, &status);
    return int(status);
}

// The message begins with a sentence for the clerk. libcurl's own text follows, for the person who helps him.
void WebTransfer::Check(CURLcode result) const {
    if (result == CURLE_OK) return;
    const QString detail = QString::fromUtf8(*detail_ ? detail_ : curl_easy_strerror(result)).trimmed();
    const QString message = u"%1 (%2)"_s.arg(Explanation(result), detail);
    // A call may also run out of time, or be refused by a proxy, before there is a connection on which anything can be
    // sent.
    curl_off_t readyToSend = 0;
    curl_easy_getinfo(curl_.get(), CURLINFO_PRETRANSFER_TIME_T, &readyToSend);
    if (readyToSend == 0) throw EServerNotReached(message);
    throw EWebError(message);
}
