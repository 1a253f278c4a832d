#pragma once

#include <QByteArray>
#include <functional>
#include <memory>

#include "platform/runtime/text.h"

struct ssl_st;

// A client's connection to a local server.
class ServerLine {
public:
    explicit ServerLine(int socket) : socket_(socket) {}
    ~ServerLine();
    ServerLine(const ServerLine&) = delete;
    ServerLine& operator=(const ServerLine&) = delete;

    // Returns fewer bytes than requested if the client has closed the connection.
    QByteArray Read(qsizetype count);
    QByteArray ReadLine();  // including the line break
    void Write(const QByteArray& bytes);
    bool StartTls();  // false if the client refuses
    bool IsEnciphered() const { return tls_ != nullptr; }

private:
    bool Receive();

    int socket_;
    ssl_st* tls_ = nullptr;
    QByteArray received_;
};

// Listens on a free port of 127.0.0.1, and serves one client after the other in a thread of its own.
class LocalServer {
public:
    explicit LocalServer(std::function<void(ServerLine&)> serve);
    ~LocalServer();

    int Port() const;
    QString Host() const { return u"127.0.0.1:%1"_s.arg(Port()); }
    // The server's self-signed certificate for 127.0.0.1. Clients accept it only while a TrustedCertificate for it
    // exists.
    static QByteArray Certificate();

private:
    struct Listener;
    std::unique_ptr<Listener> listener_;
};
