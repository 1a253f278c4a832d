#pragma once

#include <chrono>

#include "platform/web/mail_message.h"

struct SmtpServer {
    // "host" or "host:port". Without a port it is 465 after "smtps://", otherwise 587 with a user name and 25 without
    // one. On port 465 or after "smtps://" the connection is encrypted from the start, otherwise as soon as the server
    // offers it.
    QString Name;
    // With a user name, nothing is sent unless the connection is encrypted.
    QString UserName;
    QString Password;
    std::chrono::milliseconds TimeLimit = std::chrono::minutes(2);  // for one mail
};

// Sends a mail and waits until the server has accepted it, in any thread. The server accepts it for all recipients or
// for none. If it doesn't, an EWebError says why.
void SendMail(const SmtpServer& server, const MailMessage& mail);
