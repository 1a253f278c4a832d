#pragma once

#include <memory>

#include "platform/runtime/text.h"

class TOnSorguForm;
class TSchedulerTask;

// As it was saved: its dates do not follow the calendar.
void FillFromSavedQuery(TOnSorguForm& form, int sirano);

// The task that runs a template once, now, for the session's user, into a spreadsheet.
std::unique_ptr<TSchedulerTask> MakeReportTask(int module, int program, int sirano, const QString& description);
