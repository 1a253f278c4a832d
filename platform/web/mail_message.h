#pragma once

#include <QByteArray>
#include <vector>

#include "platform/web/web_error.h"

struct MailAttachment {
    QString FileName;  // without a folder
    QByteArray Content;

    static MailAttachment FromFile(const QString& path);  // raises EStreamError
};

// Addresses have the form name@host. The other texts may contain any character.
struct MailMessage {
    QString From;
    QString FromName;
    QStringList To;
    QStringList Cc;
    QString Subject;
    QString Body;
    bool IsHtml = false;
    std::vector<MailAttachment> Attachments;

    // Returns the mail as the server gets it, in short lines of ASCII. The texts are encoded, so none of them can add a
    // header. Raises EWebError when an address is invalid.
    QByteArray Compose() const;
};

bool IsMailAddress(const QString& text);
