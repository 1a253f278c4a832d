#pragma once

#include <map>
#include <mutex>
#include <vector>

#include "tests/support/local_server.h"

// A received mail as its reader would see it, with all encodings undone.
struct HeardMail {
    QString Sender;          // from the envelope
    QStringList Recipients;  // from the envelope, too
    QByteArray Raw;
    std::map<QString, QString> Headers;  // by name in lower case
    QString BodyType;
    QString Body;
    std::map<QString, QByteArray> Attachments;
};

// A mail server that keeps the mails it receives. It refuses recipients named "yok" and logins with the password
// "yanlış", and accepts all others.
class LocalSmtpServer {
public:
    enum Kind { Plain, OffersTls, Enciphered };
    explicit LocalSmtpServer(Kind kind = Plain);

    QString Host() const { return server_.Host(); }
    std::vector<HeardMail> Mails() const;
    QStringList Logins() const;  // "user:password", whether it was sent encrypted or not

private:
    void Serve(ServerLine& line);
    QByteArray TakeLogin(ServerLine& line);
    QByteArray TakeMail(ServerLine& line, HeardMail mail);

    const Kind kind_;
    mutable std::mutex mutex_;
    std::vector<HeardMail> mails_;
    QStringList logins_;
    LocalServer server_;
};
