#pragma once

#include <memory>

#include "platform/components/timer.h"

class TSchedulerTask;

// Runs scheduled reports when they are due, but only those of the logged-in user in his present company. So a task has
// the rights that its owner has at that moment, and no password is stored.
class TaskScheduler {
public:
    // `isUsersReport` tells whether a program is among the reports in the user's menu, and `open` opens it.
    TaskScheduler(int module, std::function<bool(int)> isUsersReport, std::function<void(int)> open);

    int Module() const { return module_; }
    const std::function<bool(int program)> IsReportInUsersMenu;
    Event<const QString&> OnOutcome;  // has a text for the user after each run

    // Lets the user choose the task's times and stores it. Returns false if he cancels.
    bool Plan(std::shared_ptr<TSchedulerTask> task);
    // Runs each due task once, even if several of its times have passed. Runs none while the user is in the middle of
    // something.
    void RunDueTasks();

private:
    void Run(TSchedulerTask& task);
    QString RunTemplate(const TSchedulerTask& task);

    int module_;
    std::function<void(int)> open_;
    TTimer timer_;
    bool isRunning_ = false;
    TDateTime nextDue_ = 0;  // until then the stored tasks aren't read
};
