#pragma once

#include "platform/runtime/text.h"

// Who printed what, where the company keeps a record of it.

struct PrintLogEntry {
    QString key;
    QString printer;
    QString error;
    int designKind = -1;
    int designNo = -1;
    int pages = 0;
    int copies = 1;
};

bool IsPrintLogOn();
void WriteBasimLog(const PrintLogEntry& entry);
