#include "platform/services/message_pipe.h"

#include <QDir>

#include "platform/services/folders.h"

QString MessagePipe::PathOf(const QString& name) { return QDir(TemporaryFolder()).filePath(name); }

#ifdef Q_OS_LINUX

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

constexpr timeval SendTimeout{.tv_sec = 3};
constexpr qsizetype MaxMessageSize = 65536;

bool IsOfSameUser(int socket) {
    ucred peer{};
    socklen_t size = sizeof peer;
    return getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == geteuid();
}

}  // namespace

bool MessagePipe::Connect(const QString& name) {
    Close();
    const QByteArray path = QFile::encodeName(PathOf(name));
    sockaddr_un address{.sun_family = AF_UNIX};
    if (size_t(path.size()) >= sizeof address.sun_path) return false;
    std::ranges::copy(path, address.sun_path);
    socket_ = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    if (!IsOpen() || setsockopt(socket_, SOL_SOCKET, SO_SNDTIMEO, &SendTimeout, sizeof SendTimeout) != 0 ||
        connect(socket_, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 || !IsOfSameUser(socket_))
        Close();
    return IsOpen();
}

void MessagePipe::Close() {
    if (IsOpen()) close(std::exchange(socket_, -1));
}

bool MessagePipe::Send(const QByteArray& message) {
    if (IsOpen() && send(socket_, message.constData(), size_t(message.size()), MSG_NOSIGNAL) != message.size()) Close();
    return IsOpen();
}

std::optional<QByteArray> MessagePipe::Receive() {
    if (!IsOpen()) return std::nullopt;
    QByteArray message(MaxMessageSize, Qt::Uninitialized);
    const ssize_t size = recv(socket_, message.data(), size_t(message.size()), MSG_DONTWAIT);
    if (size > 0) return message.first(size);
    if (size == 0 || (errno != EAGAIN && errno != EINTR)) Close();
    return std::nullopt;
}

#else  // implemented only for Linux, so Connect always fails here

bool MessagePipe::Connect(const QString&) { return false; }
void MessagePipe::Close() {}
bool MessagePipe::Send(const QByteArray&) { return false; }
std::optional<QByteArray> MessagePipe::Receive() { return std::nullopt; }

#endif
