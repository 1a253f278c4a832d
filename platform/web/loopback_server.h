#pragma once

#include <functional>
#include <map>

#include "platform/web/http_client.h"

struct LoopbackRequest {
    QString Method;
    QString Target;                      // path and query
    std::map<QString, QString> Headers;  // by names in small letters
    QByteArray Body;

    QString Header(const QString& name) const { return Headers.contains(name) ? Headers.at(name) : QString(); }
};

// Answers the user's own browser on a free port of 127.0.0.1. Programs of other users are hung up on. Its answers are
// never to be stored; their Cookies are whole values of Set-Cookie.
class LoopbackServer {
public:
    using Answer = std::function<HttpResponse(const LoopbackRequest&)>;  // called in several threads at once

    LoopbackServer();  // raises EWebError
    ~LoopbackServer();
    LoopbackServer(const LoopbackServer&) = delete;
    LoopbackServer& operator=(const LoopbackServer&) = delete;

    int Port() const { return port_; }
    // For as long as the condition holds, which is asked several times a second; then closes the port and waits for
    // the answers that are under way.
    void ServeWhile(const std::function<bool()>& shouldContinue, const Answer& answer);

private:
    void Close();

    int socket_ = -1;
    int port_ = 0;
};
