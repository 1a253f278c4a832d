#pragma once

#include "platform/runtime/text.h"

// One mail, and why it wasn't sent if it failed.
struct MailRecord {
    QString From;
    QString To;
    QString CC;
    QString Subject;
    QString Body;
    QString Attachments;
    QString Error;  // why it wasn't sent

    bool IsSent() const { return Error.isEmpty(); }
};

// Adds a row to TBLEPOSTALOG, with the user, the time and the program.
void WriteMailLog(const MailRecord& mail);
