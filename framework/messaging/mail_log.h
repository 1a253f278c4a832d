#pragma once

#include "platform/runtime/text.h"

// What became of one mail.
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

// A row of TBLEPOSTALOG, with who tried it when and from which program.
void WriteMailLog(const MailRecord& mail);
