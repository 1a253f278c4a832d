/*
 * Sends HTTP requests and turns the answers into JSON. The JSON methods go through Exchange, which
 * calls Init for host, port, proxy and Accept header, then Send, then the parser. Send keeps the
 * latest answer in response_, which the error helpers read afterwards, so they must be asked
 * before the next request. MultipartFormData collects the parts of a form body for
 * POST2JSONFormData.
 */
#include "framework/messaging/rest/y_rest_client.h"

#include <QUrl>
#include <QUuid>

#include "framework/foundation/command_switches.h"

namespace {

// Parsing runs without exceptions, so bad text gives nothing. The JSON text "null" is different:
// it gives an answer that holds a null.
YRestClient::Answer ParseJsonBody(const QByteArray& body) {
    Json json = Json::parse(body.begin(), body.end(), nullptr, false);
    if (json.is_discarded()) return {};
    return json;
}

bool IsJson(const HttpResponse& response) {
    // Parameters after the semicolon are cut off, so "application/json; charset=utf-8" counts as
    // JSON.
    return SameName(response.ContentType.section(u';', 0, 0).trimmed(), u"application/json");
}

// Encodes quotes and line breaks, which would end the name.
QString QuoteName(QString name) {
    return u'"' + name.replace(u'"', u"%22"_s).replace(u'\r', u"%0D"_s).replace(u'\n', u"%0A"_s) + u'"';
}

}  // namespace

EHttpProtocolError::EHttpProtocolError(int status, QByteArray body)
    : EWebError(u"Servis işlemi kabul etmedi. Sistem yöneticinize başvurunuz (HTTP %1)."_s.arg(status)),
      ErrorCode(status),
      ErrorBody(std::move(body)) {}

MultipartFormData::MultipartFormData() : boundary_(QUuid::createUuid().toByteArray(QUuid::Id128)) {}

void MultipartFormData::AddFormField(const QString& name, const QString& value) {
    AddPart(u"name="_s + QuoteName(name), value.toUtf8());
}

void MultipartFormData::AddFile(const QString& name, const QString& fileName, const QByteArray& content,
                                const QString& contentType) {
    // One arg call with three values fills the places in a single pass. Chained calls would take
    // the "%22" of an encoded quote in the name for another place marker. simplified() turns line
    // breaks in the content type into blanks, so it can't start a new header.
    AddPart(u"name=%1; filename=%2\r\nContent-Type: %3"_s.arg(QuoteName(name), QuoteName(fileName),
                                                              contentType.simplified()),
            content);
}

void MultipartFormData::AddPart(const QString& headers, const QByteArray& content) {
    parts_ +=
        "--" + boundary_ + "\r\nContent-Disposition: form-data; " + headers.toUtf8() + "\r\n\r\n" + content + "\r\n";
}

QString MultipartFormData::ContentType() const {
    return u"multipart/form-data; boundary="_s + QString::fromLatin1(boundary_);
}

// The closing boundary is added to a copy, so further parts can still be added after a call.
QByteArray MultipartFormData::Body() const { return parts_ + "--" + boundary_ + "--\r\n"; }

void YRestClient::Init(const QString& url) {
    const QUrl address(url);
    Host = address.host();
    // A port in the address wins, such as 8080; without one, https gives 443 and other schemes 80.
    Port = quint16(address.port(SameName(address.scheme(), u"https") ? 443 : 80));
    DebugFiddler = HasCommandSwitch(u"DEBUGFIDDLER"_s);
    if (DebugFiddler) proxy_ = u"127.0.0.1:8888"_s;
    accept_ = u"application/json, application/octet-stream"_s;
}

void YRestClient::Send(const QString& method, const QString& url, const QByteArray& body, const QString& contentType) {
    HttpRequest request{.Method = method, .Address = url, .Headers = CustomHeaders, .Body = body};
    request.TimeLimit = TimeLimit;
    request.Proxy = proxy_;
    if (!contentType.isEmpty()) request.Headers += u"Content-Type: "_s + contentType;
    if (!accept_.isEmpty()) request.Headers += u"Accept: "_s + accept_;
    // Emptied first, so that if SendHttp raises, the previous answer isn't taken for the one to
    // this request.
    response_ = {};
    response_ = SendHttp(request);
    // The answer is already stored at this point, because IsRestException needs its content type
    // after the throw.
    if (!response_.IsSuccess()) throw EHttpProtocolError(response_.Status, response_.Body);
}

YRestClient::Answer YRestClient::Exchange(const QString& method, const QString& url, const QString& body,
                                          const QString& header) {
    Init(url);
    // The header stays in CustomHeaders for later calls too; an empty one leaves the present
    // headers alone.
    if (!header.isEmpty()) CustomHeaders = {header};
    Send(method, url, body.toUtf8(), u"application/json; charset=utf-8"_s);
    return ParseJsonBody(response_.Body);
}

YRestClient::Answer YRestClient::GET2JSON(const QString& url, const QString& header, const QString& body) {
    return Exchange(u"GET"_s, url, body, header);
}
YRestClient::Answer YRestClient::POST2JSON(const QString& url, const QString& json, const QString& header) {
    return Exchange(u"POST"_s, url, json, header);
}
YRestClient::Answer YRestClient::PUT2JSON(const QString& url, const QString& json, const QString& header) {
    return Exchange(u"PUT"_s, url, json, header);
}
YRestClient::Answer YRestClient::PATCH2JSON(const QString& url, const QString& json, const QString& header) {
    return Exchange(u"PATCH"_s, url, json, header);
}
YRestClient::Answer YRestClient::DELETE2JSON(const QString& url, const QString& body, const QString& header) {
    return Exchange(u"DELETE"_s, url, body, header);
}

YRestClient::Answer YRestClient::GET2JSONStrHeader(const QString& url, const QStringList& headers) {
    if (!headers.isEmpty()) CustomHeaders = headers;
    // Passes no header, so Exchange keeps the list set above.
    return GET2JSON(url);
}

YRestClient::Answer YRestClient::POST2JSONFormData(const QString& url, const MultipartFormData& form) {
    Init(url);
    Send(u"POST"_s, url, form.Body(), form.ContentType());
    return ParseJsonBody(response_.Body);
}

// Without an earlier Init, no Accept header or proxy is set. The result is true whenever the call
// returns, since failures come as exceptions.
bool YRestClient::PerformGETMethod(const QString& url, QString& reply) {
    Send(u"GET"_s, url, {}, {});
    reply = QString::fromUtf8(response_.Body);
    return true;
}

bool YRestClient::IsRestException(const Exception& error, QString& json) const {
    const auto* refusal = dynamic_cast<const EHttpProtocolError*>(&error);
    if (!refusal || !IsJson(response_)) return false;
    json = QString::fromUtf8(refusal->ErrorBody);
    return true;
}

Json YRestClient::ExceptionDetail(const Exception& error) const {
    Json detail = {{"ResponseCode", response_.Status}, {"ResponseMessage", error.Message()}};
    // ResponseData is present only if the refusal was declared as JSON; it is null if that text
    // can't be parsed.
    if (QString text; IsRestException(error, text))
        detail["ResponseData"] = ParseJsonBody(text.toUtf8()).value_or(Json());
    return detail;
}
