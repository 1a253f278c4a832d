#pragma once

#include <map>
#include <mutex>
#include <vector>

#include "platform/web/http_client.h"
#include "tests/support/local_server.h"

struct HeardRequest {
    QString Method;
    QString Path;
    std::map<QString, QString> Headers;  // by names in small letters
    QByteArray Body;

    // Of a SOAP call: the operation, and the text of the first element of a name.
    QString Operation() const;
    QString Value(QStringView element) const;
};

// A web server that answers as the test says, and writes down what it is asked.
class LocalHttpServer {
public:
    enum Kind { Plain, Enciphered };
    using Answer = std::function<HttpResponse(const HeardRequest&)>;  // runs in the server's thread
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

// An envelope around this body.
HttpResponse SoapAnswer(const QString& body);
HttpResponse SoapFaultAnswer(const QString& text);
