#include "platform/web/http_client.h"

#include "platform/web/transfer.h"

namespace {

// A response without an end would fill the memory long before the time limit.
constexpr qsizetype MaxResponseSize = 256 << 20;

size_t AppendToBody(char* bytes, size_t, size_t count, void* body) {
    if (static_cast<QByteArray*>(body)->size() > MaxResponseSize) return 0;
    static_cast<QByteArray*>(body)->append(bytes, qsizetype(count));
    return count;
}

// A line break in a header would let a text add further headers.
void CheckOneLine(const QString& text) {
    if (text.contains(u'\r') || text.contains(u'\n')) throw EWebError(u"İstek başlığında satır sonu olamaz."_s);
}

QString ContentTypeOf(const WebTransfer& transfer) {
    const char* type = nullptr;
    curl_easy_getinfo(transfer.Handle(), CURLINFO_CONTENT_TYPE, &type);
    return QString::fromLatin1(type);
}

QString LocationOf(const WebTransfer& transfer) {
    const char* address = nullptr;
    curl_easy_getinfo(transfer.Handle(), CURLINFO_REDIRECT_URL, &address);
    return QString::fromUtf8(address);
}

QStringList CookiesOf(const WebTransfer& transfer) {
    curl_slist* list = nullptr;
    curl_easy_getinfo(transfer.Handle(), CURLINFO_COOKIELIST, &list);
    QStringList cookies;
    for (const curl_slist* item = list; item; item = item->next) cookies.append(QString::fromUtf8(item->data));
    curl_slist_free_all(list);
    return cookies;
}

}  // namespace

HttpResponse SendHttp(const HttpRequest& request) {
    CheckOneLine(request.Method);
    for (const QString& header : request.Headers) CheckOneLine(header);

    HttpResponse response;
    WebTransfer transfer(request.Address, "http,https", request.TimeLimit);
    transfer.SetText(CURLOPT_CUSTOMREQUEST, request.Method);
    // curl would first ask by "Expect: 100-continue" whether a long body may come, and old gateways don't answer that.
    transfer.SetList(CURLOPT_HTTPHEADER, request.Headers + QStringList{u"Expect:"_s});
    if (!request.Body.isEmpty() || request.Method.startsWith(u'P')) {  // POST, PUT and PATCH always need a length
        transfer.Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.Body.size()));
        transfer.Set(CURLOPT_POSTFIELDS, request.Body.constData());
    }
    if (!request.UserName.isEmpty()) transfer.SetLogin(request.UserName, request.Password);
    if (!request.Proxy.isEmpty()) {
        transfer.SetText(CURLOPT_PROXY, request.Proxy);
        transfer.Set(CURLOPT_NOPROXY, "");  // ignores the environment's no_proxy, which is meant for another proxy
    }
    transfer.Set(CURLOPT_COOKIEFILE, "");  // enables cookies, but reads no file
    for (const QString& cookie : request.Cookies) transfer.SetText(CURLOPT_COOKIELIST, cookie);
    transfer.Set(CURLOPT_WRITEFUNCTION, AppendToBody);
    transfer.Set(CURLOPT_WRITEDATA, &response.Body);
    transfer.Run();
    response.Status = transfer.Status();
    response.ContentType = ContentTypeOf(transfer);
    response.Location = LocationOf(transfer);
    response.Cookies = CookiesOf(transfer);
    return response;
}
