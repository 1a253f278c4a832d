#pragma once

#include <memory>

#include "platform/components/timer.h"

class TSchedulerTask;

// Runs report templates when they are due. It runs the tasks of whoever is logged in, in his company, and no others:
// so a task has the rights that its owner has at that moment, and nobody's password is kept.
class TaskScheduler {
public:
    // The first says whether a program is among the reports of the user's menu, the second opens it.
    TaskScheduler(int module, std::function<bool(int)> isUsersReport, std::function<void(int)> open);

    int Module() const { return module_; }
    const std::function<bool(int program)> IsReportInUsersMenu;
    Event<const QString&> OnOutcome;  // of each run, for the user

    // Asks for its times and keeps it. False when the user cancels.
    bool Plan(std::shared_ptr<TSchedulerTask> task);
    // Each once, however many of its times have passed; none while the user is in the middle of something.
    void RunDueTasks();

private:
    void Run(TSchedulerTask& task);
    QString RunTemplate(const TSchedulerTask& task);

    int module_;
    std::function<void(int)> open_;
    TTimer timer_;
    bool isRunning_ = false;
    TDateTime nextDue_ = 0;  // before that the database isn't asked
};
