#pragma once

#include <atomic>
#include <new>
#include <thread>

#include "platform/runtime/object.h"

// A worker: Execute runs in a thread of its own, from Start on. It reaches the window thread by Synchronize
// (platform/components/messages.h). To delete one that runs asks it to end and waits for it.
class TThread : public TObject {
    Q_OBJECT

public:
    TThread() = default;
    void operator delete(TThread* thread, std::destroying_delete_t);

    void Start();
    bool Suspended() const { return !started_; }  // not started yet
    bool Finished() const { return finished_; }
    // Asks it to end, which Execute has to look for. One that has not begun does nothing at all.
    void Terminate() { terminated_ = true; }
    bool Terminated() const { return terminated_; }
    // Serves the calls of all workers while it waits in the window thread.
    void WaitFor();

    bool FreeOnTerminate = false;  // nobody may use it then once it has started
    TNotifyEvent OnTerminate;      // runs in the window thread

protected:
    // An exception that leaves it ends the worker and is shown like one of an event handler.
    virtual void Execute() = 0;
    // The last step in the worker: fires OnTerminate.
    virtual void DoTerminate();

private:
    void Run();

    std::thread thread_;
    bool started_ = false;
    std::atomic<bool> terminated_ = false;
    std::atomic<bool> finished_ = false;
};
