#pragma once

#include <map>
#include <mutex>
#include <vector>

#include "platform/web/http_client.h"
#include "tests/support/local_server.h"

struct HeardRequest {
    QString Method;
    QString Path;
    std::map<QString, QString> Headers;  // by name in lower case
    QByteArray Body;

    // For a SOAP call: Operation returns the name of the called operation, and Value the text of the first element with
    // this name.
    QString Operation() const;
    QString Value(QStringView element) const;
};

// A web server that gives the answers of the test and records the requests.
class LocalHttpServer {
public:
    enum Kind { Plain, Enciphered };
    using Answer = std::function<HttpResponse(const HeardRequest&)>;  // called in the server's thread
    explicit LocalHttpServer(Answer answer, Kind kind = Plain);

    QString Host() const { return server_.Host(); }
    QString Address(const QString& path = u"/"_s) const;
    std::vector<HeardRequest> Requests() const;

private:
    void Serve(ServerLine& line);

    const Answer answer_;
    const Kind kind_;
    mutable std::mutex mutex_;
    std::vector<HeardRequest> requests_;
    LocalServer server_;
};

// Returns `body` in a SOAP envelope.
HttpResponse SoapAnswer(const QString& body);
HttpResponse SoapFaultAnswer(const QString& text);
