#pragma once

#include <QByteArray>
#include <functional>
#include <memory>

#include "platform/runtime/text.h"

struct ssl_st;

// One client's line to a local server.
class ServerLine {
public:
    explicit ServerLine(int socket) : socket_(socket) {}
    ~ServerLine();
    ServerLine(const ServerLine&) = delete;
    ServerLine& operator=(const ServerLine&) = delete;

    // Less than was asked for when the client has gone.
    QByteArray Read(qsizetype count);
    QByteArray ReadLine();  // with its end
    void Write(const QByteArray& bytes);
    bool StartTls();  // false when the client won't
    bool IsEnciphered() const { return tls_ != nullptr; }

private:
    bool Receive();

    int socket_;
    ssl_st* tls_ = nullptr;
    QByteArray received_;
};

// Listens on a free port of 127.0.0.1 and serves one client after the other, in a thread of its own.
class LocalServer {
public:
    explicit LocalServer(std::function<void(ServerLine&)> serve);
    ~LocalServer();

    int Port() const;
    QString Host() const { return u"127.0.0.1:%1"_s.arg(Port()); }
    // For 127.0.0.1, signed by itself: a client believes it only under a TrustedCertificate.
    static QByteArray Certificate();

private:
    struct Listener;
    std::unique_ptr<Listener> listener_;
};
