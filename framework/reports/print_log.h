#pragma once

#include "platform/runtime/text.h"

// An entry of the print log: who printed what. Companies can switch the log on.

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
