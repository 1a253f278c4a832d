#include "tests/support/local_http_server.h"

#include <QXmlStreamReader>

QString HeardRequest::Operation() const {
    QXmlStreamReader xml(Body);
    while (xml.readNextStartElement() && xml.name() != u"Body") continue;
    return xml.readNextStartElement() ? xml.name().toString() : QString();
}

QString HeardRequest::Value(QStringView element) const {
    QXmlStreamReader xml(Body);
    while (!xml.atEnd())
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == element) return xml.readElementText();
    return u"(none)"_s;
}

LocalHttpServer::LocalHttpServer(Answer answer, Kind kind)
    : answer_(std::move(answer)), kind_(kind), server_([this](ServerLine& line) { Serve(line); }) {}

QString LocalHttpServer::Address(const QString& path) const {
    return (kind_ == Plain ? u"http://"_s : u"https://"_s) + Host() + path;
}

std::vector<HeardRequest> LocalHttpServer::Requests() const {
    const std::lock_guard lock(mutex_);
    return requests_;
}

void LocalHttpServer::Serve(ServerLine& line) {
    if (kind_ == Enciphered && !line.StartTls()) return;
    const auto next = [&] { return QString::fromUtf8(line.ReadLine()).trimmed(); };
    const QString first = next();
    if (first.isEmpty()) return;
    HeardRequest request{first.section(u' ', 0, 0), first.section(u' ', 1, 1)};
    for (QString header = next(); !header.isEmpty(); header = next())
        request.Headers[LowerAscii(header.section(u':', 0, 0))] = header.section(u':', 1).trimmed();
    if (const auto length = request.Headers.find(u"content-length"_s); length != request.Headers.end())
        request.Body = line.Read(length->second.toInt());
    {
        const std::lock_guard lock(mutex_);
        requests_.push_back(request);
    }
    const HttpResponse response = answer_(request);
    const QString head = u"HTTP/1.1 %1 -\r\nContent-Type: %2\r\nContent-Length: %3\r\nConnection: close\r\n"_s;
    QString lines = head.arg(response.Status).arg(response.ContentType).arg(response.Body.size());
    if (!response.Location.isEmpty()) lines += u"Location: %1\r\n"_s.arg(response.Location);
    for (const QString& cookie : response.Cookies) lines += u"Set-Cookie: %1\r\n"_s.arg(cookie);
    line.Write(lines.toLatin1() + "\r\n" + response.Body);
}

HttpResponse SoapAnswer(const QString& body) {
    return {200, u"text/xml; charset=utf-8"_s,
            "<s:Envelope xmlns:s='http://schemas.xmlsoap.org/soap/envelope/'><s:Body>" + body.toUtf8() +
                "</s:Body></s:Envelope>"};
}

HttpResponse SoapFaultAnswer(const QString& text) {
    HttpResponse response =
        SoapAnswer(u"<s:Fault><faultcode>s:Server</faultcode><faultstring>%1</faultstring></s:Fault>"_s.arg(text));
    response.Status = 500;
    return response;
}
