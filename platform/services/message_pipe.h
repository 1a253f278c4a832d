#pragma once

#include <optional>

#include "platform/runtime/text.h"

// The client's end of a named pipe on this machine that carries whole messages. It talks only to a program of the same
// user. A failure closes it.
class MessagePipe {
public:
    MessagePipe() = default;
    ~MessagePipe() { Close(); }
    MessagePipe(const MessagePipe&) = delete;
    MessagePipe& operator=(const MessagePipe&) = delete;

    static QString PathOf(const QString& name);  // where a server listens: a socket of sequenced packets

    bool Connect(const QString& name);
    bool IsOpen() const { return socket_ >= 0; }
    void Close();
    bool Send(const QByteArray& message);  // gives up on a server that takes nothing for three seconds
    std::optional<QByteArray> Receive();   // never waits

private:
    int socket_ = -1;
};
