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

struct Call {
    const std::function<void()>* function;
    std::exception_ptr error;
    bool done = false;
};

// The calls of workers that wait for the window thread.
struct Counter {
    std::mutex mutex;
    std::condition_variable arrived, served;
    std::deque<Call*> calls;
};
Counter& Calls() {
    static Counter* counter = new Counter;  // a worker may outlive the other statics
    return *counter;
}

void ServeCalls() {
    Counter& counter = Calls();
    std::unique_lock lock(counter.mutex);
    while (!counter.calls.empty()) {
        Call& call = *counter.calls.front();
        counter.calls.pop_front();
        lock.unlock();
        try {
            (*call.function)();
        } catch (...) {
            call.error = std::current_exception();
        }
        lock.lock();
        call.done = true;
        counter.served.notify_all();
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
    Counter& counter = Calls();
    std::unique_lock lock(counter.mutex);
    counter.calls.push_back(&call);
    counter.arrived.notify_one();
    QMetaObject::invokeMethod(qApp, ServeCalls, Qt::QueuedConnection);
    counter.served.wait(lock, [&] { return call.done; });
    if (call.error) std::rethrow_exception(call.error);
}

void Queue(std::function<void()> function) {
    QMetaObject::invokeMethod(
        qApp, [function = std::move(function)] { Guarded(function); }, Qt::QueuedConnection);
}

void WaitUntil(const std::function<bool()>& done, Serving serving) {
    const bool serves = InWindowThread();
    Counter& counter = Calls();
    for (;;) {
        if (serves) ServeCalls();
        if (serves && serving == Serving::Everything) QCoreApplication::processEvents();
        if (done()) return;
        std::unique_lock lock(counter.mutex);
        counter.arrived.wait_for(lock, 10ms, [&] { return serves && !counter.calls.empty(); });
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
