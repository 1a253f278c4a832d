/*
 * Brings work into the window thread. Synchronize puts a worker's call into a shared queue and
 * blocks until ServeCalls has run it, started either by Qt's event loop or by a window thread that
 * sits in WaitUntil. Queue and PostTo don't wait and go through the event loop alone.
 */
#include "platform/components/messages.h"

#include <QCoreApplication>
#include <QThread>
#include <condition_variable>
#include <deque>
#include <mutex>

#include "platform/components/guarded.h"
#include "platform/runtime/handles.h"

namespace {

using namespace std::chrono_literals;

// Lives on the stack of the waiting worker. The queue holds bare pointers to it, so Synchronize
// must not return before `done` is set.
struct Call {
    const std::function<void()>* function;
    std::exception_ptr error;
    bool done = false;
};

// The calls of workers that wait for the window thread.
struct CallQueue {
    std::mutex mutex;
    std::condition_variable callArrived, callServed;
    std::deque<Call*> calls;
};
CallQueue& WaitingCalls() {
    static CallQueue* queue = new CallQueue;  // never deleted, since a worker may outlive the other statics
    return *queue;
}

void ServeCalls() {
    CallQueue& queue = WaitingCalls();
    std::unique_lock lock(queue.mutex);
    while (!queue.calls.empty()) {
        Call& call = *queue.calls.front();
        queue.calls.pop_front();
        // Unlocked while the function runs, so that other workers can add calls and the function
        // may itself come back to ServeCalls.
        lock.unlock();
        try {
            (*call.function)();
        } catch (...) {
            call.error = std::current_exception();
        }
        lock.lock();
        call.done = true;
        // Workers share this condition, so all are woken and each checks its own `done`. After the
        // lock is released, `call` may no longer exist.
        queue.callServed.notify_all();
    }
}

qint64 Send(qint32 handle, int message, qint64 wParam, qint64 lParam) {
    const auto receiver = ObjectOf<TComponent>(handle);
    return receiver ? receiver->Perform(message, wParam, lParam) : 0;
}

}  // namespace

bool InWindowThread() { return !qApp || qApp->thread() == QThread::currentThread(); }

void Synchronize(const std::function<void()>& function) {
    if (InWindowThread()) return function();
    Call call{&function};
    CallQueue& queue = WaitingCalls();
    std::unique_lock lock(queue.mutex);
    queue.calls.push_back(&call);
    queue.callArrived.notify_one();
    // If WaitUntil has served the call by then, this finds the queue empty and does nothing.
    QMetaObject::invokeMethod(qApp, ServeCalls, Qt::QueuedConnection);
    queue.callServed.wait(lock, [&] { return call.done; });
    if (call.error) std::rethrow_exception(call.error);
}

void Queue(std::function<void()> function) {
    QMetaObject::invokeMethod(
        qApp, [function = std::move(function)] { Guarded(function); }, Qt::QueuedConnection);
}

void WaitUntil(const std::function<bool()>& done, Serving serving) {
    const bool isWindowThread = InWindowThread();
    CallQueue& queue = WaitingCalls();
    for (;;) {
        if (isWindowThread) ServeCalls();
        if (isWindowThread && serving == Serving::Everything) QCoreApplication::processEvents();
        if (done()) return;
        std::unique_lock lock(queue.mutex);
        // `done` may become true without a notification, so it is checked again after at most 10
        // ms. A worker sleeps the full interval, since its condition here is false.
        queue.callArrived.wait_for(lock, 10ms, [&] { return isWindowThread && !queue.calls.empty(); });
    }
}

qint64 SendTo(qint32 handle, int message, qint64 wParam, qint64 lParam) {
    qint64 result = 0;
    Synchronize([&] { result = Send(handle, message, wParam, lParam); });
    return result;
}

void PostTo(qint32 handle, int message, qint64 wParam, qint64 lParam) {
    Queue([=] { Send(handle, message, wParam, lParam); });
}
