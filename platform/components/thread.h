#pragma once

#include <atomic>
#include <new>
#include <thread>

#include "platform/runtime/object.h"

// A worker: Start runs Execute in a thread of its own. Execute reaches the window thread by Synchronize
// (platform/components/messages.h). Deleting a running worker asks it to end and waits for it.
class TThread : public TObject {
    Q_OBJECT

public:
    TThread() = default;
    void operator delete(TThread* thread, std::destroying_delete_t);

    void Start();
    bool Suspended() const { return !started_; }  // not started yet
    bool Finished() const { return finished_; }
    // Asks the worker to end; Execute has to check Terminated() itself. If the worker hasn't begun yet, Execute never
    // runs.
    void Terminate() { terminated_ = true; }
    bool Terminated() const { return terminated_; }
    // Waits for the worker's end. In the window thread it meanwhile runs the calls of all workers.
    void WaitFor();

    bool FreeOnTerminate = false;  // if true, nobody may use the object after Start
    TNotifyEvent OnTerminate;      // runs in the window thread

protected:
    // An exception that leaves Execute ends the worker and is shown like one of an event handler.
    virtual void Execute() = 0;
    // Fires OnTerminate, as the worker's last step.
    virtual void DoTerminate();

private:
    void Run();

    std::thread thread_;
    bool started_ = false;
    std::atomic<bool> terminated_ = false;
    std::atomic<bool> finished_ = false;
};
