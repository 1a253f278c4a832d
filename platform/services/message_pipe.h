#pragma once

#include <optional>

#include "platform/runtime/text.h"

// The client's end of a named pipe on this machine, which transports whole messages. It connects only to a program of
// the same user, and closes itself after a failure.
class MessagePipe {
public:
    MessagePipe() = default;
    ~MessagePipe() { Close(); }
    MessagePipe(const MessagePipe&) = delete;
    MessagePipe& operator=(const MessagePipe&) = delete;

    static QString PathOf(const QString& name);  // path of the SOCK_SEQPACKET socket on which the server listens

    bool Connect(const QString& name);
    bool IsOpen() const { return socket_ >= 0; }
    void Close();
    bool Send(const QByteArray& message);  // fails when the server accepts nothing for three seconds
    std::optional<QByteArray> Receive();   // returns at once, also without a message

private:
    int socket_ = -1;
};
