#pragma once

#include <QByteArray>
#include <vector>

#include "platform/web/web_error.h"

struct MailAttachment {
    QString FileName;  // without a folder
    QByteArray Content;

    static MailAttachment FromFile(const QString& path);  // raises EStreamError
};

// Addresses are plain ones, name@host. All other texts may hold any letter.
struct MailMessage {
    QString From;
    QString FromName;
    QStringList To;
    QStringList Cc;
    QString Subject;
    QString Body;
    bool IsHtml = false;
    std::vector<MailAttachment> Attachments;

    // As it goes to the server: short lines of ASCII, in which no text of the caller's can begin a header. Raises
    // EWebError for what is no address.
    QByteArray Compose() const;
};

bool IsMailAddress(const QString& text);
