#pragma once

#include <memory>

#include "platform/runtime/text.h"

// For as long as work in the window thread lasts that may be long. Once it is, a window says how far it has come and
// offers to give up; all others take no input meanwhile. Several at a time share that window, and the end of any closes
// it.
//
//   const WorkProgress progress(title);
//   for (int page = 1; page <= count; ++page) WorkProgress::Step(u"Yazılan sayfa"_s, page, count);
class WorkProgress {
public:
    explicit WorkProgress(const QString& title);
    WorkProgress(const WorkProgress&) = delete;
    ~WorkProgress();

    // Raises EAbort when the user has given up. Does nothing outside such work, so a rule may call it whoever runs it.
    // Without a total the steps are only counted.
    static void Step(const QString& what, int done, int total = 0);

private:
    struct Work;

    static thread_local std::weak_ptr<Work> current_;
    std::shared_ptr<Work> work_;  // null in a worker
};
