#pragma once

#include <memory>

#include "platform/runtime/text.h"

// Create this before work in the window thread that may take long. If it does, a window shows the progress and lets the
// user cancel, and all other windows are blocked. Several such objects at a time share that window, and the end of any
// of them closes it.
//   const WorkProgress progress(title);
//   for (int page = 1; page <= count; ++page) WorkProgress::Step(u"Yazılan sayfa"_s, page, count);
class WorkProgress {
public:
    explicit WorkProgress(const QString& title);
    WorkProgress(const WorkProgress&) = delete;
    ~WorkProgress();

    // Reports a step, and raises EAbort if the user has cancelled. Does nothing if no WorkProgress exists, so a rule
    // may always call it. Without `total`, the steps are only counted.
    static void Step(const QString& what, int done, int total = 0);

private:
    struct Work;

    static thread_local std::weak_ptr<Work> current_;
    std::shared_ptr<Work> work_;  // null in a worker
};
