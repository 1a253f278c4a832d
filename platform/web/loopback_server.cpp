#include "platform/web/loopback_server.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QFile>
#include <QScopeGuard>
#include <future>
#include <list>

namespace {

constexpr qsizetype MaxHeadSize = 64 * 1024, MaxBodySize = 256 * 1024 * 1024;
constexpr size_t MaxConnections = 64;
constexpr int PollMilliseconds = 100;
// Limits each single recv and send, not the whole request.
constexpr timeval SocketTimeout{.tv_sec = 30};

// The kernel lists both ports of every connection together with the user who owns it.
bool IsOfAnotherUser(int clientPort, int serverPort) {
    enum { Local = 1, Remote = 2, Owner = 7 };
    const auto portOf = [](const QByteArray& address) {
        // The port stands in hexadecimal after the colon: 0100007F:1F90 gives 8080.
        return address.mid(address.indexOf(':') + 1).toInt(nullptr, 16);
    };
    for (const QString& name : {u"/proc/net/tcp"_s, u"/proc/net/tcp6"_s}) {
        QFile table(name);
        if (!table.open(QIODevice::ReadOnly)) continue;
        for (const QByteArray& line : table.readAll().split('\n')) {
            const QByteArrayList fields = line.simplified().split(' ');
            // Matches the client's end of the connection; the server's own end has the two ports
            // the other way round.
            if (fields.size() > Owner && portOf(fields[Local]) == clientPort && portOf(fields[Remote]) == serverPort)
                return fields[Owner].toUInt() != geteuid();
        }
    }
    return false;
}

bool Receive(int socket, QByteArray& received) {
    char bytes[16 * 1024];
    const ssize_t count = recv(socket, bytes, sizeof bytes, 0);
    if (count > 0) received.append(bytes, count);
    return count > 0;
}

std::optional<LoopbackRequest> ReadRequest(int socket) {
    const QByteArray endOfHead = "\r\n\r\n";
    QByteArray received;
    // The chunk that completes the head may bring the first bytes of the body too; they stay in
    // `received`.
    while (!received.contains(endOfHead))
        if (received.size() > MaxHeadSize || !Receive(socket, received)) return std::nullopt;
    const qsizetype headSize = received.indexOf(endOfHead);
    QStringList lines = QString::fromLatin1(received.left(headSize)).split(u"\r\n"_s);
    const QString first = lines.takeFirst();
    // "GET /a?b=1 HTTP/1.1" gives the method "GET" and the target "/a?b=1".
    LoopbackRequest request{first.section(u' ', 0, 0), first.section(u' ', 1, 1)};
    for (const QString& line : lines)
        request.Headers[LowerAscii(line.section(u':', 0, 0))] = line.section(u':', 1).trimmed();

    // A missing or unreadable length becomes 0, which gives an empty body.
    const qsizetype length = request.Header(u"content-length"_s).toLongLong();
    if (length < 0 || length > MaxBodySize) return std::nullopt;
    received.remove(0, headSize + endOfHead.size());
    while (received.size() < length)
        if (!Receive(socket, received)) return std::nullopt;
    request.Body = received.left(length);
    return request;
}

void WriteResponse(int socket, const HttpResponse& response) {
    QStringList lines = {u"HTTP/1.1 %1 -"_s.arg(response.Status), u"Content-Length: %1"_s.arg(response.Body.size()),
                         u"Cache-Control: no-store"_s, u"Referrer-Policy: same-origin"_s, u"Connection: close"_s};
    if (!response.ContentType.isEmpty()) lines.append(u"Content-Type: "_s + response.ContentType);
    if (!response.Location.isEmpty()) lines.append(u"Location: "_s + response.Location);
    for (const QString& cookie : response.Cookies) lines.append(u"Set-Cookie: "_s + cookie);
    const QByteArray bytes = lines.join(u"\r\n").toLatin1() + "\r\n\r\n" + response.Body;
    // A single send may take only a part. MSG_NOSIGNAL turns a browser that hung up into an error
    // instead of a SIGPIPE, which would end the process.
    for (qsizetype sent = 0; sent < bytes.size();) {
        const ssize_t count = send(socket, bytes.constData() + sent, size_t(bytes.size() - sent), MSG_NOSIGNAL);
        if (count <= 0) return;
        sent += count;
    }
}

// A connection with one request and its answer. Each has a thread of its own, since browsers open connections before
// they need them.
class Connection {
public:
    // The thread keeps a reference to `answer`, which must therefore outlive the connection.
    Connection(int socket, const LoopbackServer::Answer& answer) : socket_(socket) {
        for (const int option : {SO_RCVTIMEO, SO_SNDTIMEO})
            setsockopt(socket, SOL_SOCKET, option, &SocketTimeout, sizeof SocketTimeout);
        work_ = std::async(std::launch::async, [socket, &answer] {
            // Runs even when `answer` throws; the exception then stays in the future. The
            // descriptor isn't closed here, since the destructor still uses it and its number must
            // not be given to another file before that.
            const auto hangUp = qScopeGuard([=] { shutdown(socket, SHUT_RDWR); });
            if (const auto request = ReadRequest(socket)) WriteResponse(socket, answer(*request));
        });
    }
    ~Connection() {
        // Ends a recv that still waits for a request, but lets a response go out.
        shutdown(socket_, SHUT_RD);
        work_.wait();
        close(socket_);
    }
    bool IsDone() const { return work_.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

private:
    int socket_;
    std::future<void> work_;
};

}  // namespace

LoopbackServer::LoopbackServer() : socket_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* const any = reinterpret_cast<sockaddr*>(&address);
    // If socket() failed, bind fails on -1 as well. getsockname replaces port 0 by the one the
    // kernel chose.
    if (bind(socket_, any, size) != 0 || listen(socket_, SOMAXCONN) != 0 || getsockname(socket_, any, &size) != 0) {
        // The destructor doesn't run when the constructor throws.
        Close();
        throw EWebError(u"Tarayıcı için yerel bağlantı açılamadı."_s);
    }
    port_ = ntohs(address.sin_port);
}

LoopbackServer::~LoopbackServer() { Close(); }

void LoopbackServer::Close() {
    // The destructor calls this again after ServeWhile; -1 keeps it from closing a number that may
    // belong to another file by then.
    if (socket_ >= 0) close(std::exchange(socket_, -1));
}

void LoopbackServer::ServeWhile(const std::function<bool()>& shouldContinue, const Answer& answer) {
    std::list<Connection> connections;
    while (shouldContinue()) {
        connections.remove_if([](const Connection& connection) { return connection.IsDone(); });
        pollfd listener{.fd = socket_, .events = POLLIN};
        if (poll(&listener, 1, PollMilliseconds) <= 0) continue;
        sockaddr_in client{};
        socklen_t size = sizeof client;
        // Unlike the listener, the new socket is blocking, so that SocketTimeout applies to it.
        const int connection = accept4(socket_, reinterpret_cast<sockaddr*>(&client), &size, SOCK_CLOEXEC);
        if (connection < 0) continue;
        if (connections.size() >= MaxConnections || IsOfAnotherUser(ntohs(client.sin_port), port_))
            close(connection);
        else
            connections.emplace_back(connection, answer);
    }
    // The port closes first. Then the end of the function destroys `connections`, which waits for
    // their threads.
    Close();
}
