#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/thread.h"

// A worker that works in the session of the thread that made it, and stays in the program that was running then.
class TCoreThread : public TThread {
public:
    TCoreThread() : stackGlobal_(ActivateByClassName(Session())) {}
    // With the framework's own session alone: GetThreadStackGlobal().
    explicit TCoreThread(std::shared_ptr<IStackGlobal> stackGlobal) : stackGlobal_(std::move(stackGlobal)) {}

protected:
    virtual void InternalIPSExecute() {}
    void Execute() final {
        ThreadProgram = &program_;
        RunInStackGlobal(*stackGlobal_, [this] { InternalIPSExecute(); });
    }

private:
    std::shared_ptr<IStackGlobal> stackGlobal_;
    RunningProgram program_ = ThreadSession ? ThreadSession->CurrentProgram() : RunningProgram();
};
