#pragma once

#include <map>
#include <mutex>
#include <vector>

#include "tests/support/local_server.h"

// A mail as its reader would see it, with all encodings undone.
struct HeardMail {
    QString Sender;          // of the envelope
    QStringList Recipients;  // the same
    QByteArray Raw;
    std::map<QString, QString> Headers;  // by names in small letters
    QString BodyType;
    QString Body;
    std::map<QString, QByteArray> Attachments;
};

// A mail server that keeps what it is given. It knows every recipient but those called "yok", and takes every login
// but one with the password "yanlış".
class LocalSmtpServer {
public:
    enum Kind { Plain, OffersTls, Enciphered };
    explicit LocalSmtpServer(Kind kind = Plain);

    QString Host() const { return server_.Host(); }
    std::vector<HeardMail> Mails() const;
    QStringList Logins() const;  // "user:password", enciphered or not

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
