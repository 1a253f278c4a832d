#pragma once

#include "framework/messaging/tasks/scheduler_task.h"

// The scheduled tasks of the session's user in his company, which are stored in the desktop's settings.
class TaskList {
public:
    TaskList();  // reads the stored tasks
    void Save() const;

    std::vector<std::shared_ptr<TSchedulerTask>> Tasks;
    std::shared_ptr<TSchedulerTask> Find(int id) const;  // null if the task has been deleted
    void Put(std::shared_ptr<TSchedulerTask> task);  // replaces the task of the same number; a new one gets a number
};

// Returns when the task next runs after that moment, or nothing if it doesn't run again.
std::optional<TDateTime> NextTimeOf(const TSchedulerTask& task, TDateTime after);
bool IsDue(const TSchedulerTask& task);

// Returns a number from the task's parameters, such as "ProgramNo", "TaslakNo" or "CiktiTipi"; 0 if it has none of that
// name.
int TaskParameter(const TSchedulerTask& task, QStringView key);
