#pragma once

#include <optional>

#include "platform/services/json.h"
#include "platform/web/http_client.h"

// The server has answered, but with an error status.
class EHttpProtocolError : public EWebError {
public:
    EHttpProtocolError(int status, QByteArray body);
    QString ClassName() const override { return u"EHttpProtocolError"_s; }

    int ErrorCode;
    QByteArray ErrorBody;
};

// The fields and files of a form, as a browser posts them.
class MultipartFormData {
public:
    MultipartFormData();
    void AddFormField(const QString& name, const QString& value);
    void AddFile(const QString& name, const QString& fileName, const QByteArray& content,
                 const QString& contentType = u"application/octet-stream"_s);

    QString ContentType() const;
    QByteArray Body() const;

private:
    void AddPart(const QString& headers, const QByteArray& content);

    QByteArray boundary_;
    QByteArray parts_;
};

// Sends JSON and parses the answer, which is nothing if it is empty or no JSON. Raises EWebError when no answer comes,
// and EHttpProtocolError when the server refuses. A `header`, "Name:Value", replaces the custom headers.
class YRestClient {
public:
    using Answer = std::optional<Json>;

    Answer GET2JSON(const QString& url, const QString& header = {}, const QString& body = {});
    Answer POST2JSON(const QString& url, const QString& json, const QString& header = {});
    Answer PUT2JSON(const QString& url, const QString& json, const QString& header = {});
    Answer PATCH2JSON(const QString& url, const QString& json, const QString& header = {});
    Answer DELETE2JSON(const QString& url, const QString& body = {}, const QString& header = {});
    Answer GET2JSONStrHeader(const QString& url, const QStringList& headers);
    Answer POST2JSONFormData(const QString& url, const MultipartFormData& form);
    bool PerformGETMethod(const QString& url, QString& reply);  // does not call Init

    void Init(const QString& url);
    // Whether the server refused the request and explained it in JSON, which `json` then gets.
    bool IsRestException(const Exception& error, QString& json) const;
    Json ExceptionDetail(const Exception& error) const;

    QStringList CustomHeaders;
    bool DebugFiddler = false;
    QString Host;  // host and port of the last request
    quint16 Port = 0;
    std::chrono::milliseconds TimeLimit = HttpRequest().TimeLimit;
    const HttpResponse& Response() const { return response_; }

private:
    Answer Exchange(const QString& method, const QString& url, const QString& body, const QString& header);
    void Send(const QString& method, const QString& url, const QByteArray& body, const QString& contentType);

    QString accept_;
    QString proxy_;
    HttpResponse response_;
};
