#pragma once

#include <chrono>

#include "platform/web/mail_message.h"

struct SmtpServer {
    // "host" or "host:port". Without a port it is 587 for those who log in and 25 for others. The line is enciphered
    // from the start on port 465 or after "smtps://", otherwise as soon as the server offers it.
    QString Name;
    // With a user name nothing is sent unless the line is enciphered.
    QString UserName;
    QString Password;
    std::chrono::milliseconds TimeLimit = std::chrono::minutes(2);  // of one mail
};

// Waits until the server has taken the mail, in any thread. It takes it for all recipients or for none; EWebError
// says why.
void SendMail(const SmtpServer& server, const MailMessage& mail);
