#pragma once

#include <QStringList>

#include "platform/runtime/date_time.h"

class BatchRun;

struct QuickExit {
    TDateTime date = 0;
    QString reasonCode, reason;
};

// How many exits RecordExits would record. FindLeavers also refuses what RecordExits would refuse.
struct Leavers {
    int count = 0;
    QStringList skippedEmployees;  // the employees who are skipped, and why
};
Leavers FindLeavers(const QString& numbersSql, TDateTime exit);

// Records the exit for the current company's employees whose numbers `numbersSql` selects, on their cards and in their
// open employments. Their days in the current month stay, unless they left before it. Nothing is recorded if one of
// them entered after the exit date.
void RecordExits(BatchRun& run, const QString& numbersSql, const QuickExit& exit);
