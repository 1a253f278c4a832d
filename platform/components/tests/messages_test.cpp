/*
 * Tests how objects get messages and how worker threads call into the window thread. A sent
 * message is answered at once, a posted one waits until events are processed, and Synchronize
 * hands a function to the window thread, which runs it while it waits in WaitUntil. The Serving
 * argument decides whether such a wait also handles other events. Timers need that wider mode
 * here.
 */
#include "platform/components/messages.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <atomic>
#include <thread>

#include "platform/components/timer.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"

namespace {

// The reply to 3016 depends on WParam, so a test sees that the parameter arrived. Message 1
// records its parameter, and message 2 aborts.
struct Receiver : TComponent {
    std::vector<qint64> seen;
    void WndProc(TMessage& message) override {
        if (message.Msg == 3016) message.Result = message.WParam == 0 ? 768 : 1024;
        if (message.Msg == 1) seen.push_back(message.WParam);
        if (message.Msg == 2) Abort();
    }
};

struct Worker {
    // Members are initialized in the order of their declaration, so the flag must stand before the
    // thread that sets it.
    std::atomic<bool> done = false;
    std::thread thread;
    template <class F>
    explicit Worker(F body)
        : thread([this, body] {
              body();
              done = true;
          }) {}
    // Joining blocks the calling thread. A body that uses Synchronize needs Wait() first, since a
    // blocked window thread could not run its calls.
    ~Worker() { thread.join(); }
    void Wait(Serving serving = Serving::CallsOnly) {
        WaitUntil([this] { return done.load(); }, serving);
    }
};

}  // namespace

TEST(Messages, SentOnesAreAnsweredAtOnceAndPostedOnesInOrder) {
    Receiver host;
    const qint32 handle = HandleOf(&host);
    EXPECT_EQ(host.Perform(3016, 1), 1024);
    EXPECT_EQ(SendTo(handle, 3016), 768);
    EXPECT_EQ(SendTo(0, 3016), 0);

    // Post, Queue and PostTo share one order, so the result is 1, 2, 3 although three different
    // calls filled it.
    host.Post(1, 1);
    Queue([&] { host.seen.push_back(2); });
    host.Post(2);  // aborting one message doesn't stop the next ones
    PostTo(handle, 1, 3);
    EXPECT_TRUE(host.seen.empty());
    QCoreApplication::processEvents();
    EXPECT_EQ(host.seen, (std::vector<qint64>{1, 2, 3}));
}

// A handle may outlive its object. The posted message then disappears, and sending gives 0, the
// same as for handle 0.
TEST(Messages, MessageToFreedObjectIsDropped) {
    auto* receiver = new Receiver;
    const qint32 handle = HandleOf(receiver);
    receiver->Post(1, 1);
    delete receiver;
    QCoreApplication::processEvents();
    EXPECT_EQ(SendTo(handle, 3016), 0);
}

TEST(Synchronize, WaitingWindowThreadRunsCallsOfWorker) {
    Receiver host;
    QStringList caught;
    Worker worker([&] {
        // The list needs no lock, because each call runs in the window thread.
        for (int i = 0; i < 200; ++i) Synchronize([&, i] { host.seen.push_back(i); });
        EXPECT_EQ(SendTo(HandleOf(&host), 3016), 768);
        try {
            // The exception is raised in the window thread and has to arrive in the worker that
            // made the call, even through the nested call.
            Synchronize([] {
                Synchronize([] { throw EDatabaseError(u"kayıt kilitli"_s); });  // nested, already in that thread
            });
        } catch (const EDatabaseError& error) {
            caught.append(error.Message());
        }
    });
    worker.Wait();
    EXPECT_EQ(host.seen.size(), 200u);
    EXPECT_EQ(caught, QStringList{u"kayıt kilitli"_s});
}

TEST(Synchronize, WaitingHandlesEventsOnlyWithServingEverything) {
    Receiver host;
    host.Post(1, 7);
    // The empty call gives the wait something to serve, while the posted 7 must stay in the queue.
    Worker first([] { Synchronize([] {}); });
    first.Wait();
    EXPECT_TRUE(host.seen.empty());
    Worker second([&] { host.Post(1, 8); });
    second.Wait(Serving::Everything);
    // The second worker may be done before its message is handled, so the remaining events are
    // processed here.
    QCoreApplication::processEvents();
    EXPECT_EQ(host.seen, (std::vector<qint64>{7, 8}));
}

TEST(Timer, FiresWhileEnabled) {
    TTimer timer;
    int ticks = 0;
    timer.OnTimer = [&](TObject* sender) {
        EXPECT_EQ(sender, &timer);
        if (++ticks == 3) timer.SetEnabled(false);
        // Aborting ends only this call of the handler and must not keep the timer from firing
        // again.
        Abort();
    };
    timer.SetInterval(1);
    WaitUntil([&] { return ticks == 3; }, Serving::Everything);
    // Waiting for a second, slower timer gives the first one time to fire again, so a count still
    // at 3 shows that it stopped.
    TTimer later;
    later.SetInterval(5);
    bool fired = false;
    later.OnTimer = [&](TObject*) { fired = true; };
    WaitUntil([&] { return fired; }, Serving::Everything);
    EXPECT_EQ(ticks, 3);
}
