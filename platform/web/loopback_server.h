#pragma once

#include <functional>
#include <map>

#include "platform/web/http_client.h"

struct LoopbackRequest {
    QString Method;
    QString Target;                      // path and query
    std::map<QString, QString> Headers;  // by names in lower case
    QByteArray Body;

    QString Header(const QString& name) const { return Headers.contains(name) ? Headers.at(name) : QString(); }
};

// A web server for the user's own browser, on a free port of 127.0.0.1. It hangs up on programs of other users.
// Browsers may not store its responses. The Cookies of a response are complete values of Set-Cookie.
class LoopbackServer {
public:
    using Answer = std::function<HttpResponse(const LoopbackRequest&)>;  // called in several threads at once

    LoopbackServer();  // raises EWebError
    ~LoopbackServer();
    LoopbackServer(const LoopbackServer&) = delete;
    LoopbackServer& operator=(const LoopbackServer&) = delete;

    int Port() const { return port_; }
    // Answers requests as long as `shouldContinue` returns true, which is checked several times a second. Then closes
    // the port and waits for the answers that aren't finished yet.
    void ServeWhile(const std::function<bool()>& shouldContinue, const Answer& answer);

private:
    void Close();

    int socket_ = -1;
    int port_ = 0;
};
