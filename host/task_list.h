#pragma once

#include "framework/messaging/tasks/scheduler_task.h"

// The scheduled tasks of the session's user in his company, as they stand in the desktop's settings.
class TaskList {
public:
    TaskList();  // reads them
    void Save() const;

    std::vector<std::shared_ptr<TSchedulerTask>> Tasks;
    std::shared_ptr<TSchedulerTask> Find(int id) const;  // null when it is gone
    void Put(std::shared_ptr<TSchedulerTask> task);  // in the place of the one of its number; a new one gets a number
};

// Its first time after that moment; nothing when there is none left.
std::optional<TDateTime> NextTimeOf(const TSchedulerTask& task, TDateTime after);
bool IsDue(const TSchedulerTask& task);

// "ProgramNo", "TaslakNo", "CiktiTipi"; 0 when the task has none of that name.
int TaskParameter(const TSchedulerTask& task, QStringView key);
