#pragma once

#include <memory>

#include "platform/runtime/text.h"

class TOnSorguForm;
class TSchedulerTask;

// Fills the form with a template as it was saved, without adjusting the dates that follow the calendar.
void FillFromSavedQuery(TOnSorguForm& form, int sirano);

// Creates a task that runs a template once, immediately, and makes a spreadsheet for the session's user.
std::unique_ptr<TSchedulerTask> MakeReportTask(int module, int program, int sirano, const QString& description);
