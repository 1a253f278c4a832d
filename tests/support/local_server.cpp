#include "tests/support/local_server.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <stdexcept>
#include <thread>

namespace {

struct Identity {
    SSL_CTX* context = SSL_CTX_new(TLS_server_method());
    QByteArray pem;

    Identity() {
        constexpr long day = 24 * 60 * 60;
        EVP_PKEY* const key = EVP_EC_gen("P-256");
        X509* const certificate = X509_new();
        X509_set_version(certificate, X509_VERSION_3);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -day);
        X509_gmtime_adj(X509_getm_notAfter(certificate), day);
        X509_set_pubkey(certificate, key);
        X509_NAME* const name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uchar*>("deneme"), -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        X509_EXTENSION* const address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
        X509_add_ext(certificate, address, -1);
        X509_sign(certificate, key, EVP_sha256());
        SSL_CTX_use_certificate(context, certificate);
        SSL_CTX_use_PrivateKey(context, key);

        BIO* const text = BIO_new(BIO_s_mem());
        PEM_write_bio_X509(text, certificate);
        char* bytes = nullptr;
        const long size = BIO_get_mem_data(text, &bytes);
        pem = QByteArray(bytes, size);
        BIO_free(text);
        X509_EXTENSION_free(address);
        X509_free(certificate);
        EVP_PKEY_free(key);
    }
    ~Identity() { SSL_CTX_free(context); }
};

const Identity& OwnIdentity() {
    static const Identity identity;
    return identity;
}

}  // namespace

ServerLine::~ServerLine() {
    if (tls_) SSL_shutdown(tls_);
    SSL_free(tls_);
    close(socket_);
}

bool ServerLine::Receive() {
    char bytes[16 * 1024];
    const qsizetype count = tls_ ? SSL_read(tls_, bytes, sizeof bytes) : read(socket_, bytes, sizeof bytes);
    if (count > 0) received_.append(bytes, count);
    return count > 0;
}

QByteArray ServerLine::Read(qsizetype count) {
    while (received_.size() < count && Receive()) continue;
    const QByteArray bytes = received_.left(count);
    received_.remove(0, count);
    return bytes;
}

QByteArray ServerLine::ReadLine() {
    while (!received_.contains('\n') && Receive()) continue;
    return Read(received_.indexOf('\n') + 1);
}

void ServerLine::Write(const QByteArray& bytes) {
    if (tls_)
        SSL_write(tls_, bytes.constData(), int(bytes.size()));
    else
        send(socket_, bytes.constData(), size_t(bytes.size()), 0);
}

bool ServerLine::StartTls() {
    tls_ = SSL_new(OwnIdentity().context);
    SSL_set_fd(tls_, socket_);
    return SSL_accept(tls_) == 1;
}

struct LocalServer::Listener {
    int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    std::thread thread;
};

LocalServer::LocalServer(std::function<void(ServerLine&)> serve) : listener_(std::make_unique<Listener>()) {
    std::signal(SIGPIPE, SIG_IGN);               // a client that hangs up must not end the process
    qputenv("no_proxy", "127.0.0.1,localhost");  // connect directly, even if this machine has a proxy
    const int socket = listener_->socket;
    auto* const address = reinterpret_cast<sockaddr*>(&listener_->address);
    socklen_t size = sizeof listener_->address;
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    if (bind(socket, address, size) != 0 || listen(socket, SOMAXCONN) != 0 || getsockname(socket, address, &size) != 0)
        throw std::runtime_error("no port to listen on");
    listener_->thread = std::thread([socket, serve = std::move(serve)] {
        for (int client; (client = accept(socket, nullptr, nullptr)) >= 0;) {
            ServerLine line(client);
            serve(line);
        }
    });
}

LocalServer::~LocalServer() {
    shutdown(listener_->socket, SHUT_RDWR);
    listener_->thread.join();
    close(listener_->socket);
}

int LocalServer::Port() const { return ntohs(listener_->address.sin_port); }

QByteArray LocalServer::Certificate() { return OwnIdentity().pem; }
