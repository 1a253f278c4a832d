/*
 * Tests the life of a thread object: start, termination, the notice in the window thread and the
 * release of the object. The log records these steps, so each test compares their order with the
 * expected one.
 */
#include "platform/components/thread.h"

#include <gtest/gtest.h>

#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"

namespace {

struct LoggingThread : TThread {
    QStringList& log;
    std::function<void()> body;
    // The log is kept by reference and must outlive the thread, whose destructor still writes to
    // it.
    LoggingThread(QStringList& list, std::function<void()> work) : log(list), body(std::move(work)) {
        OnTerminate = [this](TObject* sender) {
            EXPECT_TRUE(InWindowThread());
            EXPECT_EQ(sender, this);
            log.append(u"terminated"_s);
        };
    }
    ~LoggingThread() override { log.append(u"freed"_s); }
    void Execute() override { body(); }
};

}  // namespace

TEST(Thread, DeleteEndsThreadThatCallsTheWindowThread) {
    QStringList log;
    std::atomic<int> rows = 0;
    LoggingThread* thread = nullptr;
    // The body captures the variable itself by reference. That works because the thread does not
    // run before Start(), when the pointer is already set.
    thread = new LoggingThread(log, [&] {
        while (!thread->Terminated()) Synchronize([&] { ++rows; });
    });
    EXPECT_TRUE(thread->Suspended());
    thread->Start();
    WaitUntil([&] { return rows > 3; });
    // Deleting must go on serving the calls of the worker until its loop sees Terminated(), or
    // both threads would wait for each other.
    delete thread;
    EXPECT_EQ(log, (QStringList{u"terminated"_s, u"freed"_s}));
}

TEST(Thread, FreesItselfAndReportsItsException) {
    QStringList log;
    SetExceptionReporter([&](const Exception& error) { log.append(error.Message()); });
    auto* thread = new LoggingThread(log, [] { throw EDatabaseError(u"sorgu açılamadı"_s); });
    thread->FreeOnTerminate = true;
    thread->Start();
    // The object may be gone at any time after Start(), so the wait watches the log and not the
    // thread.
    WaitUntil([&] { return log.contains(u"freed"_s); }, Serving::Everything);
    SetExceptionReporter({});
    EXPECT_EQ(log, (QStringList{u"sorgu açılamadı"_s, u"terminated"_s, u"freed"_s}));
}

TEST(Thread, TerminatedBeforeStartNeverExecutes) {
    QStringList log;
    const auto work = [&] { log.append(u"work"_s); };
    auto* thread = new LoggingThread(log, work);
    thread->Terminate();
    thread->Start();
    thread->WaitFor();
    EXPECT_TRUE(thread->Finished());
    delete thread;
    // This thread is never started, so it adds only "freed" and no "terminated".
    delete new LoggingThread(log, work);
    EXPECT_EQ(log, (QStringList{u"terminated"_s, u"freed"_s, u"freed"_s}));
}
