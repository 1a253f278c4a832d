#pragma once

#include <QStringList>

#include "platform/runtime/date_time.h"

class BatchRun;

struct QuickExit {
    TDateTime date = 0;
    QString reasonCode, reason;
};

// What RecordExits would do, and its refusal.
struct Leavers {
    int count = 0;
    QStringList skippedEmployees;  // who, and why
};
Leavers FindLeavers(const QString& numbersSql, TDateTime exit);

// Closes what is open of the history and the cards of the current company's employees whose numbers the select gives.
// Their month keeps its days, unless they left before it. Refused as a whole when somebody entered after that date.
void RecordExits(BatchRun& run, const QString& numbersSql, const QuickExit& exit);
